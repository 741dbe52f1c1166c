/*
 * Reads the cells that a formula names at its start, and writes names for ranges and lists of
 * cells. leadingCells hands the formula to a CellsReader, which takes tokens off the front of one
 * view and gathers what it finds; parseCell settles what counts as a cell, for the reader and for
 * parseCells. Rows and columns count from zero here, while names count from one. The views in a
 * result point into the formula that was passed in, so its text has to outlive them.
 */
#include "host/kxdb/fields/named_cells.h"

#include <algorithm>

#include "host/kxdb/fields/field_code.h"
#include "host/kxdb/fields/placeholders.h"
#include "kxdb/cell_names.h"
#include "strings/characters.h"
#include "strings/format.h"
#include "strings/formula_numbers.h"

namespace {

std::optional<KxCellRange> cellsBetween(std::wstring_view corner, std::wstring_view opposite) {
  KxCellRange range;
  if (!parseCell(corner, range.topRow, range.leftColumn) ||
      !parseCell(opposite, range.bottomRow, range.rightColumn))
    return std::nullopt;
  // Corners may be written in any order: C1:A3 becomes rows 0 to 2 and columns 0 to 2.
  if (range.topRow > range.bottomRow) std::swap(range.topRow, range.bottomRow);
  if (range.leftColumn > range.rightColumn) std::swap(range.leftColumn, range.rightColumn);
  return range;
}

// Of the corners in the order of the range, whichever were written.
void readFixed(std::wstring_view corner, std::wstring_view opposite, NamedCells::Argument& argument) {
  const auto fixedIn = [](std::wstring_view cell) {
    // A dollar sign behind the first character belongs to the row, one in front to the column: $B3
    // fixes the column, B$3 the row.
    return NamedCells::Fixed{.row = cell.find(L'$', 1) != cell.npos, .column = cell.starts_with(L'$')};
  };
  argument.first = fixedIn(corner);
  argument.last = fixedIn(opposite);
  int row = 0, column = 0;
  parseCell(corner, row, column);
  // Signs follow their row or column where cellsBetween has swapped it: in C$1:$A3 only the
  // columns trade places, so first gets both signs and last none.
  if (row != argument.range->topRow) std::swap(argument.first.row, argument.last.row);
  if (column != argument.range->leftColumn) std::swap(argument.first.column, argument.last.column);
}

class CellsReader {
 public:
  explicit CellsReader(std::wstring_view formula) : formula_(formula), rest_(formula) {}

  std::optional<NamedCells> read() {
    const bool isWhole = (!take(L"Table(") || table()) && cellOrFunction();
    if (!isWhole) return std::nullopt;
    found_.text = formula_.substr(0, formula_.size() - rest_.size());
    return found_;
  }

 private:
  void skipBlanks() { rest_.remove_prefix(std::min(rest_.find_first_not_of(L' '), rest_.size())); }

  bool take(std::wstring_view wanted) {
    const std::wstring_view before = rest_;
    skipBlanks();
    if (text::equalNoCase(rest_.substr(0, wanted.size()), wanted)) {
      rest_.remove_prefix(wanted.size());
      return true;
    }
    // A failed attempt gives the blanks back too, so one token after another can be tried from the
    // same place.
    rest_ = before;
    return false;
  }

  std::wstring_view word() {
    skipBlanks();
    const std::wstring_view found = rest_.substr(0, text::lengthOfWord(rest_));
    rest_.remove_prefix(found.size());
    return found;
  }

  // Its number alone, or as field codes write it.
  bool table() {
    skipBlanks();
    std::uint64_t number = 0;
    if (const std::size_t length = placeholderLength(rest_, L"_ObjId", number)) {
      rest_.remove_prefix(length);
    } else {
      const std::wstring digits(
          rest_.substr(0, std::min(rest_.find_first_not_of(L"0123456789"), rest_.size())));
      if (digits.empty()) return false;
      number = std::wcstoull(digits.c_str(), nullptr, 10);
      rest_.remove_prefix(digits.size());
    }
    found_.table = KxDbObjectId(number);
    return take(L")") && take(L".");
  }

  bool cellOrFunction() {
    const bool isNested = found_.table && take(L"Evaluate(");
    // A word is a function only when a bracket follows; otherwise reading goes back and takes it
    // for a cell.
    const std::wstring_view before = rest_, name = word();
    if (!name.empty() && take(L"(")) {
      found_.function = name;
      do {
        if (!argument(true)) return false;
      } while (take(L","));
      if (!take(L")")) return false;
    } else {
      rest_ = before;
      if (!argument(false)) return false;
    }
    return !isNested || take(L")");
  }

  bool argument(bool mayBeRange) {
    skipBlanks();
    const std::wstring_view start = rest_;
    NamedCells::Argument& argument = found_.arguments.emplace_back();
    if (!take(kGoneCells)) {
      const std::wstring_view corner = word();
      argument.hasColon = mayBeRange && take(L":");
      // A single cell becomes a range whose corners are equal; only hasColon tells B3 from B3:B3.
      const std::wstring_view opposite = argument.hasColon ? word() : corner;
      argument.range = cellsBetween(corner, opposite);
      if (!argument.range) return false;
      readFixed(corner, opposite, argument);
    }
    argument.text = start.substr(0, start.size() - rest_.size());
    return true;
  }

  std::wstring_view formula_, rest_;
  NamedCells found_;
};

}  // namespace

std::optional<NamedCells> leadingCells(std::wstring_view formula) { return CellsReader(formula).read(); }

bool parseCell(std::wstring_view text, int& row, int& column) {
  constexpr std::size_t kMostLetters = 5, kMostDigits = 8;
  if (text.starts_with(L'$')) text.remove_prefix(1);
  std::size_t letters = 0;
  int columns = 0;
  // The loop may read a sixth letter, which the test below then refuses; even six fit in columns.
  for (; letters < text.size() && letters <= kMostLetters; ++letters) {
    const wchar_t letter = text::toUpper(text[letters]);
    if (letter < L'A' || letter > L'Z') break;
    // Letters count from 1 to 26: AB gives 1 * 26 + 2 = 28, which is column 27 from zero.
    columns = columns * 26 + (letter - L'A' + 1);
  }
  const std::size_t sign = text.substr(letters).starts_with(L'$') ? 1 : 0;
  const std::wstring digits(text.substr(letters + sign));
  const bool areDigits = digits.find_first_not_of(L"0123456789") == digits.npos;
  if (letters == 0 || letters > kMostLetters || digits.empty() || digits.size() > kMostDigits || !areDigits)
    return false;
  row = static_cast<int>(std::wcstol(digits.c_str(), nullptr, 10)) - 1;
  column = columns - 1;
  // B0 would be row -1 and is refused, though row and column have been written by then.
  return row >= 0;
}

std::optional<KxCellRange> parseCells(std::wstring_view text) {
  const std::size_t colon = text.find(L':');
  // Without a colon the whole text is both corners; with nothing behind the colon the second is
  // empty and there is no range.
  return cellsBetween(text.substr(0, colon), colon == text.npos ? text : text.substr(colon + 1));
}

std::wstring rangeName(const KxCellRange& range) {
  return cellName(range.topRow, range.leftColumn) + L":" + cellName(range.bottomRow, range.rightColumn);
}

std::wstring fewNames(const CellPlaces& cells) {
  constexpr int kNamed = 5;
  std::wstring names;
  int count = 0;
  // Every cell is counted but only five are named: seven give five names and "and 2 more".
  for (const auto& [row, column] : cells)
    if (++count <= kNamed) names += (names.empty() ? L"" : L", ") + cellName(row, column);
  return count > kNamed ? names + text::format(L" and %d more", count - kNamed) : names;
}
