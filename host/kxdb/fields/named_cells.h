#pragma once

#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "kxdb/cell_range.h"
#include "kxdb/object_id.h"

// Stands in a formula for cells that are gone. No formula with it has a result.
constexpr const wchar_t* kGoneCells = L"#REF!";

// How a formula names cells: B3, Sum(A1:C3,E1), Table(5).B3 or Table(5).Evaluate(Sum(A1:C3)), with blanks
// wherever they may stand.
struct NamedCells {
  // What a dollar sign stands before in the name of a cell, such as $B3: that stays in copies of the formula.
  struct Fixed {
    bool row = false;
    bool column = false;
  };
  struct Argument {
    std::wstring_view text;
    std::optional<KxCellRange> range;  // none for cells that are gone
    Fixed first, last;                 // of its corners
    bool hasColon = false;
  };

  std::wstring_view text;             // all of it
  std::optional<KxDbObjectId> table;  // where one is named; it may be missing
  std::wstring_view function;         // empty for a single cell
  std::vector<Argument> arguments;
};

// What a formula begins with, if it names cells. The parts are views of it.
std::optional<NamedCells> leadingCells(std::wstring_view formula);

// Such as B3 or $B$3; false for anything else.
bool parseCell(std::wstring_view text, int& row, int& column);
using CellPlaces = std::set<std::pair<int, int>>;  // by row and column
// The first of some cells, for a message.
std::wstring fewNames(const CellPlaces& cells);
// Such as A1:C4.
std::wstring rangeName(const KxCellRange& range);
// Such as B3, or A1:C4 between any two corners; none for anything else.
std::optional<KxCellRange> parseCells(std::wstring_view text);
