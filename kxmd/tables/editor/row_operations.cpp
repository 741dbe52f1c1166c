#include "tables/copying/cell_fields.h"
#include "tables/editor/table_editor.h"

// Rows, columns and merged cells. What can be done is asked of the table as it is now.

namespace {

template <typename Query>
bool askTable(KxDbObjectId tableId, Query query) {
  const KxDbObjectPointer<KxDbTable> table(tableId);
  return table && query(*table);
}

bool isOneBlock(const KxDbTable& table, const TableCellRange& range) {
  return blockAt(table, range.topRow, range.leftColumn) == range;
}

}  // namespace

bool KxEdTableInplaceEditor::canInsertRows(bool above) const {
  return askTable(tableId_, [&](const KxDbTable& table) {
    return !linkSpansRowBeside(table, range_, above == (table.flowDirection() == KxDbTable::kRowsRunDown));
  });
}

bool KxEdTableInplaceEditor::canInsertColumns(bool left) const {
  return askTable(tableId_,
                  [&](const KxDbTable& table) { return !linkSpansColumnBeside(table, range_, left); });
}

bool KxEdTableInplaceEditor::canDeleteRows() const {
  return askTable(tableId_, [&](const KxDbTable& table) {
    return canDeleteRowsOrColumns(table, range_, TableLines::Rows);
  });
}

bool KxEdTableInplaceEditor::canDeleteColumns() const {
  return askTable(tableId_, [&](const KxDbTable& table) {
    return canDeleteRowsOrColumns(table, range_, TableLines::Columns);
  });
}

bool KxEdTableInplaceEditor::canMergeCells() const {
  return askTable(tableId_, [&](const KxDbTable& table) { return canMergeRange(table, range_); });
}

bool KxEdTableInplaceEditor::canUnmergeCells() const {
  return askTable(tableId_, [&](const KxDbTable& table) { return canUnmergeRange(table, range_); });
}

KxDbObjectPointer<KxDbTable> KxEdTableInplaceEditor::openToChange() const {
  return KxDbObjectPointer<KxDbTable>(hasUnsetSide(range_) ? KxDbObjectId() : tableId_, KxDb::kForWrite);
}

// The selection moves with the cells that it had.
void KxEdTableInplaceEditor::insertRows(bool above) {
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table) return;
  const bool isBefore = above == (table->flowDirection() == KxDbTable::kRowsRunDown);
  TableCellRange range = normalizedCellRange(*table, range_);
  const int count = isOneBlock(*table, range) ? 1 : range.bottomRow - range.topRow + 1;
  if (insertRowsAtRange(*table, range, isBefore ? TableSide::Before : TableSide::After, count) == Kstx::eOk) {
    if (isBefore) {
      range.topRow = range.bottomRow + 1;
      range.bottomRow += count;
    }
    selectIn(*table, range);
  }
  table.close();
  afterOperation();
}

void KxEdTableInplaceEditor::insertColumns(bool left) {
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table) return;
  TableCellRange range = normalizedCellRange(*table, range_);
  const int count = isOneBlock(*table, range) ? 1 : range.rightColumn - range.leftColumn + 1;
  if (insertColumnsAtRange(*table, range, left ? TableSide::Before : TableSide::After, count) == Kstx::eOk) {
    if (left) {
      range.leftColumn = range.rightColumn + 1;
      range.rightColumn += count;
    }
    selectIn(*table, range);
  }
  table.close();
  afterOperation();
}

void KxEdTableInplaceEditor::deleteRows() {
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table) return;
  TableCellRange range = normalizedCellRange(*table, range_);
  table->deleteRows(range.topRow, range.bottomRow - range.topRow + 1);
  updateFields(*table);
  const int last = table->numRows() - 1;
  range.topRow = std::min(range.topRow, last);
  range.bottomRow = std::min(range.bottomRow, last);
  selectIn(*table, range);
  table.close();
  afterOperation();
}

void KxEdTableInplaceEditor::deleteColumns() {
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table) return;
  TableCellRange range = normalizedCellRange(*table, range_);
  table->deleteColumns(range.leftColumn, range.rightColumn - range.leftColumn + 1);
  updateFields(*table);
  const int last = table->numColumns() - 1;
  range.leftColumn = std::min(range.leftColumn, last);
  range.rightColumn = std::min(range.rightColumn, last);
  selectIn(*table, range);
  table.close();
  afterOperation();
}

void KxEdTableInplaceEditor::mergeCells(CellMerge merge) {
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table) return;
  mergeRange(*table, range_, merge);
  updateFields(*table);
  redrawSelection(*table, true);
  table.close();
  updateToolbar();
}

void KxEdTableInplaceEditor::unmergeCells() {
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table) return;
  const TableCellRange range = normalizedCellRange(*table, range_);
  table->unmergeCells(range.topRow, range.bottomRow, range.leftColumn, range.rightColumn);
  table->recompute(true);
  redrawSelection(*table, true);
  table.close();
  updateToolbar();
}

void KxEdTableInplaceEditor::sizeEqually(TableLines lines) {
  sizeRangeEquallyById(tableId_, range_, lines);
  refresh();
}
