#pragma once

#include <functional>
#include <string>
#include <vector>

#include "kxdb/cell_range.h"
#include "kxdb/object_id.h"

class KxDbField;
class KxDbTable;

// Where cells are after others were put in or taken out around or between them; nowhere when nothing is left
// of them. A sum may name several ranges, which come with each of them; a single cell comes alone.
using CellMove =
    std::function<std::vector<KxCellRange>(const KxCellRange& cells, const std::vector<KxCellRange>& sum)>;

// To be called when cells of a table have moved: the formulas of its drawing go on naming the same ones.
void followMovedCells(const KxDbTable& table, const CellMove& move);

// Whether a formula names a cell of its own table alone, and its copies in other rows name others.
bool namesCell(const KxDbField& formula, int row, int column);
// What a formula counts with Sum and the like, not the cells whose values it has to have.
struct CountedCells {
  KxDbObjectId table;
  KxCellRange cells;
};
std::vector<CountedCells> countedBy(const KxDbField& formula);
// The others.
std::vector<CountedCells> namedAlone(const KxDbField& formula);
// The code that a copy of a formula has so many rows and columns away.
std::wstring codeOfCopy(const KxDbField& formula, int rows, int columns);
