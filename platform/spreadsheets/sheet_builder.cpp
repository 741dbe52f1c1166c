/*
 * Collects the cells, sizes and merged blocks of one sheet while its file is read. Places are
 * first checked against the sheet's limits, then mostly cut to the wanted range, and what is
 * stored is counted against a cap on cells and letters. Results of formulas stay in doubt until
 * finishFormulas, which therefore has to come after the last cell.
 */
#include "platform/spreadsheets/sheet_builder.h"

#include <algorithm>
#include <stdexcept>

namespace {

constexpr int kLastRow = WorkbookSheet::kMostRows - 1, kLastColumn = WorkbookSheet::kMostColumns - 1;
constexpr std::size_t kMostCells = 1'000'000, kMostLetters = 50'000'000;

// Works in 64 bits, so a huge count can't wrap around and pass. Callers rely on this when they add
// row and count as ints afterwards.
void check(std::int64_t first, std::int64_t count, std::int64_t last) {
  if (first < 0 || count < 1 || first + count - 1 > last)
    throw std::runtime_error("the file names cells that no sheet has");
}

}  // namespace

SheetBuilder::SheetBuilder(const WorkbookPart& wanted)
    : range_(wanted.range.value_or(WorkbookRange{0, 0, kLastRow, kLastColumn})) {}

void SheetBuilder::put(int row, int column, const WorkbookCell& cell, int rows, int columns) {
  check(row, rows, kLastRow);
  check(column, columns, kLastColumn);
  // Without a text there is something to see only where a cell is filled.
  if (cell.value.index() == 0 && !cell.look().hasFill) return;
  const WorkbookRange kept{std::max(row, range_.firstRow), std::max(column, range_.firstColumn),
                           std::min(row + rows - 1, range_.lastRow),
                           std::min(column + columns - 1, range_.lastColumn)};
  if (kept.rows() < 1 || kept.columns() < 1) return;
  constexpr std::int64_t kMostAlike = 10'000;
  const std::int64_t size = std::int64_t{kept.rows()} * kept.columns();
  // An empty coloured block of 100 by 100 cells is kept, one more row drops it as a whole.
  if (cell.value.index() == 0 && size > kMostAlike) return;  // whole lines in a colour
  const auto* text = std::get_if<std::wstring>(&cell.value);
  // Counted before the loop, so that too large a block throws before it takes up memory. A text of
  // 50 letters in 100 cells counts as 5,000.
  count(static_cast<std::size_t>(size), text ? text->size() * static_cast<std::size_t>(size) : 0);
  for (int i = kept.firstRow; i <= kept.lastRow; ++i)
    for (int k = kept.firstColumn; k <= kept.lastColumn; ++k) sheet.cells[{i, k}] = cell;
}

void SheetBuilder::count(std::size_t cells, std::size_t letters) {
  cells_ += cells;
  letters_ += letters;
  if (cells_ > kMostCells || letters_ > kMostLetters)
    throw std::runtime_error("the file has too many cells for this");
}

void SheetBuilder::setText(int row, int column, const std::wstring& text) {
  // Adds to the letters but not to the cells, as the cell has been counted by put.
  count(0, text.size());
  sheet.cells[{row, column}].value = text;
}

void SheetBuilder::putFormula(int row, int column) {
  check(row, 1, kLastRow);
  check(column, 1, kLastColumn);
  if (!range_.has(row, column)) return;
  count(1, 0);
  sheet.withoutResults.insert({row, column});
}

void SheetBuilder::putResult(int row, int column, const WorkbookCell& cell, bool isReal) {
  hasRealResults_ |= isReal;
  put(row, column, cell);
  // Remembered even if put stored nothing, so that an empty result can still be marked as missing.
  if (!isReal && range_.has(row, column)) doubtful_.emplace_back(row, column);
}

void SheetBuilder::finishFormulas() {
  // One real result anywhere in the sheet is enough to believe all the others.
  if (hasRealResults_) return;
  for (const auto& place : doubtful_) {
    sheet.cells.erase(place);
    sheet.withoutResults.insert(place);
  }
}

void SheetBuilder::hideRows(int row, int count) {
  check(row, count, kLastRow);
  const int first = std::max(row, range_.firstRow), last = std::min(row + count - 1, range_.lastRow);
  constexpr int kMostAlike = 10'000;
  if (last - first >= kMostAlike) return;  // all behind the last cell
  for (int i = first; i <= last; ++i) sheet.hiddenRows.insert(i);
}

void SheetBuilder::hideColumns(int column, int count) {
  check(column, count, kLastColumn);
  // Columns aren't cut to the wanted range, so the cap is what limits them.
  this->count(static_cast<std::size_t>(count), 0);
  for (int i = 0; i < count; ++i) sheet.hiddenColumns.insert(column + i);
}

void SheetBuilder::setRowHeight(int row, int count, double points) {
  check(row, count, kLastRow);
  constexpr int kMostAlike = 10'000;
  // Written as a negation so that NaN is refused too.
  if (!(points > 0) || points > kMostAlike) return;
  const int last = std::min(row + std::min(count, kMostAlike) - 1, range_.lastRow);
  for (int i = std::max(row, range_.firstRow); i <= last; ++i) sheet.rowHeights[i] = points;
}

void SheetBuilder::setColumnWidth(int column, int count, double points) {
  check(column, count, kLastColumn);
  this->count(static_cast<std::size_t>(count), 0);
  if (points > 0 && points < 10'000)
    for (int i = 0; i < count; ++i) sheet.columnWidths[column + i] = points;
}

void SheetBuilder::merge(const WorkbookRange& range) {
  check(range.firstRow, range.rows(), kLastRow);
  check(range.firstColumn, range.columns(), kLastColumn);
  if (range.rows() == 1 && range.columns() == 1) return;
  const bool isKept = range.firstRow <= range_.lastRow && range.lastRow >= range_.firstRow &&
                      range.firstColumn <= range_.lastColumn && range.lastColumn >= range_.firstColumn;
  if (!isKept) return;
  count(1, 0);
  // A block that only touches the wanted range is kept at its full size.
  sheet.merged.push_back(range);
}
