/*
 * Changes a table over a range of cells: adds and deletes lines, merges, evens out sizes and sets
 * properties. Work on rows and on columns shares one path, as the range's two ends are reached
 * through references and a change to an end changes the caller's range. Most setters write to the
 * first cell of each block, while styles are set cell by cell. Merging first chooses the parts,
 * asking the user if need be, and only then touches the table.
 */
#include "tables/cells/range_operations.h"

#include <algorithm>

#include "access/extras.h"
#include "access/local_message.h"
#include "kstx/task_dialog.h"
#include "kxcore/main_frame.h"
#include "tables/cells/cell_geometry.h"
#include "win/dialog.h"

namespace {

// Calls the function for the first cell of each block.
template <typename Change>
void changeBlocks(KxDbTable& table, const TableCellRange& range, Change change) {
  forEachRangeBlock(table, range, [&](const TableCellRange& block) {
    change(block.topRow, block.leftColumn);
    return true;
  });
}

// The first and the last of the range's rows, or columns.
struct Ends {
  // References into the range itself: assigning to one moves the range, even through a const Ends,
  // as const doesn't reach what a reference refers to.
  int &first, &last;
};

Ends endsOf(TableCellRange& range, TableLines lines) {
  return lines == TableLines::Rows ? Ends{range.topRow, range.bottomRow}
                                   : Ends{range.leftColumn, range.rightColumn};
}

// Whether merging the cells would lose something.
bool hasContentsBesideFirst(const KxDbTable& table, const TableCellRange& range) {
  for (int row = range.topRow; row <= range.bottomRow; ++row)
    for (int column = range.leftColumn; column <= range.rightColumn; ++column)
      if ((row != range.topRow || column != range.leftColumn) && table.numContents(row, column) > 0)
        return true;
  return false;
}

// For rows 1 to 2 and columns 0 to 2, All gives one part, ByRows gives {1, 0, 1, 2} and {2, 0, 2,
// 2}, and ByColumns gives three parts of two cells each.
TableCellRanges partsOf(const TableCellRange& range, CellMerge merge) {
  TableCellRanges parts;
  if (merge == CellMerge::All) parts.append(range);
  for (int row = range.topRow; merge == CellMerge::ByRows && row <= range.bottomRow; ++row)
    parts.append(TableCellRange{row, range.leftColumn, row, range.rightColumn});
  for (int column = range.leftColumn; merge == CellMerge::ByColumns && column <= range.rightColumn; ++column)
    parts.append(TableCellRange{range.topRow, column, range.bottomRow, column});
  return parts;
}

}  // namespace

Kstx::ErrorStatus insertBesideRange(KxDbTable& table, TableCellRange& range, TableLines lines,
                                    TableSide side) {
  normalizeCellRange(table, range);
  const auto [first, last] = endsOf(range, lines);
  // A merged block counts as one however many lines it spans; separate cells in rows 2 to 4 count
  // as 3.
  const int count = blockAt(table, range.topRow, range.leftColumn) == range ? 1 : last - first + 1;
  const bool isBefore = side == TableSide::Before;
  // The model is the line that the new ones inherit from. With rows 2 to 4, inserting before uses
  // place 2 and model 2, inserting after uses place 5 and model 4.
  const int model = isBefore ? first : last, place = isBefore ? first : last + 1;
  const Kstx::ErrorStatus status = lines == TableLines::Rows
                                       ? table.insertRowsAndInherit(place, model, count)
                                       : table.insertColumnsAndInherit(place, model, count);
  // Three rows put in before rows 2 to 4 push those cells to 5 to 7. After a failure, or with the
  // new lines behind them, the cells keep their numbers.
  if (isBefore && status == Kstx::eOk) {
    first += count;
    last += count;
  }
  return status;
}

void deleteLinesOfRange(KxDbTable& table, TableCellRange& range, TableLines lines) {
  normalizeCellRange(table, range);
  const auto [first, last] = endsOf(range, lines);
  const bool areRows = lines == TableLines::Rows;
  const int count = last - first + 1;
  areRows ? table.deleteRows(first, count) : table.deleteColumns(first, count);
  // With rows 3 to 4 deleted from five, three are left and both ends become 2. Rows 1 to 2 of five
  // keep their numbers, which now mean the rows that moved up.
  const int lastLeft = (areRows ? table.numRows() : table.numColumns()) - 1;
  first = std::min(first, lastLeft);
  last = std::min(last, lastLeft);
}

void mergeRange(KxDbTable& table, const TableCellRange& range, CellMerge merge) {
  const TableCellRange whole = normalizedCellRange(table, range);
  // Unset until the first part that would lose contents, so the question comes at most once and
  // its answer holds for the parts after it. A No leaves out just the parts that would lose
  // something.
  std::optional<bool> mayLose;  // what the user answered
  TableCellRanges blocks;
  for (const TableCellRange& part : partsOf(whole, merge)) {
    const bool loses = hasContentsBesideFirst(table, part);
    if (loses && !mayLose) mayLose = confirmMergeCells();
    if (!loses || *mayLose) blocks.append(part);
  }
  if (blocks.isEmpty()) return;
  // Blocks that are already in the range are split first, so that the new ones are formed from
  // separate cells.
  table.unmergeCells(whole.topRow, whole.bottomRow, whole.leftColumn, whole.rightColumn);
  for (const TableCellRange& block : blocks)
    table.mergeCells(block.topRow, block.bottomRow, block.leftColumn, block.rightColumn);
}

bool confirmMergeCells() {
  CKxUiTaskDialog question(kxedGetKstxFrame());
  question.SetWindowTitle(messageText(45192, L"Table - Merge Cells"));
  question.SetMainInstruction(
      messageText(45193,
                  L"Only the content of the first cell will be retained when the cells are "
                  L"merged. Do you want to continue?"));
  question.SetCommonButtons(kTaskYes | kTaskNo);
  return question.DoModal() == IDYES;
}

void sizeRangeEqually(KxDbTable& table, const TableCellRange& range, TableLines lines) {
  // The sides serve as plain numbers below, so a range with an unset side is left alone.
  if (hasUnsetSide(range)) return;
  const int lastColumn = std::min(range.rightColumn, table.numColumns() - 1),
            lastRow = std::min(range.bottomRow, table.numRows() - 1);
  if (lines == TableLines::Columns) {
    if (range.leftColumn >= lastColumn) return;
    // Summed before any width changes. Widths of 10, 20 and 30 become 20 each, and the total stays
    // the same.
    const double width = columnWidths(table, range.leftColumn, lastColumn);
    for (int column = range.leftColumn; column <= lastColumn; ++column)
      table.setColumnWidth(column, width / (lastColumn - range.leftColumn + 1));
    return;
  }
  if (range.topRow >= lastRow) return;
  // Heights of 5, 8 and 6 all become 8, so no row gets lower than it was.
  double height = 0;
  for (int row = range.topRow; row <= lastRow; ++row) height = std::max(height, table.rowHeight(row));
  for (int row = range.topRow; row <= lastRow; ++row) table.setRowHeight(row, height);
}

void sizeRangeEquallyById(KxDbObjectId tableId, const TableCellRange& range, TableLines lines) {
  if (hasUnsetSide(range)) return;
  const KxDbObjectPointer<KxDbTable> table(tableId, KxDb::kForWrite);
  if (table) sizeRangeEqually(*table, range, lines);
}

void setRangeBackgroundColor(KxDbTable& table, const KxCmColor& color, const TableCellRange& range) {
  changeBlocks(table, range, [&](int row, int column) { table.setBackgroundColor(row, column, color); });
}

void setRangeAlignment(KxDbTable& table, const TableCellRange& range, int alignment) {
  changeBlocks(table, range, [&](int row, int column) { table.setAlignment(row, column, alignment); });
}

void setRangeCellState(KxDbTable& table, const TableCellRange& range, KxDb::CellState state) {
  changeBlocks(table, range, [&](int row, int column) { table.setCellState(row, column, state); });
}

void setRangeDataType(KxDbTable& table, const TableCellRange& range, int dataType, int unitType) {
  changeBlocks(table, range, [&](int row, int column) {
    if (table.contentType(row, column) != KxDb::kCellContentField)
      table.setDataType(row, column, dataType, unitType);
  });
  tellLeftOutCells(table, normalizedCellRange(table, range));
}

void clearRangeCellOverrides(KxDbTable& table, const TableCellRange& range) {
  changeBlocks(table, range, [&](int row, int column) { table.clearCellOverrides(row, column); });
}

void setRangeCellStyle(KxDbTable& table, const TableCellRange& range, const KxString& name,
                       StyleTarget target) {
  const TableCellRange whole = normalizedCellRange(table, range);
  // The style of a whole row or column is set through any unlocked cell of it in the range, with
  // -1 for the other direction. It is left out only where all of its cells in the range are
  // locked.
  for (int row = whole.topRow; row <= whole.bottomRow; ++row)
    for (int column = whole.leftColumn; column <= whole.rightColumn; ++column)
      if (!(table.cellState(row, column) & KxDb::kCellFormatLocked))
        table.setCellStyle(target == StyleTarget::Columns ? -1 : row,
                           target == StyleTarget::Rows ? -1 : column, name);
}

void setCellSpacing(KxDbTable& table, int row, int column, double size) {
  table.setMargin(row, column, KxDb::kCellMarginHorzSpacing, size);
  table.setMargin(row, column, KxDb::kCellMarginVertSpacing, size);
}
