/*
 * Answers whether rows, columns and merges can be changed for the selected range, and makes those
 * changes. The questions open the table to read through askTable. The changes open it to write
 * through openToChange, work on it, renew the selection, close it and then bring the editor or its
 * toolbar up to date.
 */
#include "tables/copying/cell_fields.h"
#include "tables/editor/table_editor.h"

// Rows, columns and merged cells. What can be done is asked of the table as it is now.

namespace {

// A table that can't be opened answers false, whatever the query. So a query has to ask for what
// is allowed, not for what is forbidden.
template <typename Query>
bool askTable(KxDbObjectId tableId, Query query) {
  const KxDbObjectPointer<KxDbTable> table(tableId);
  return table && query(*table);
}

// Before and After follow the row numbers, not the screen. If rows run up, the row above has the
// higher number: aboveOrLeft and runUp are both true, which gives After. For columns runUp is
// false, so left is Before.
TableSide sideOf(const KxDbTable& table, TableLines lines, bool aboveOrLeft) {
  const bool runUp = lines == TableLines::Rows && table.flowDirection() != KxDbTable::kRowsRunDown;
  return aboveOrLeft != runUp ? TableSide::Before : TableSide::After;
}

}  // namespace

bool KxEdTableInplaceEditor::canInsert(TableLines lines, bool aboveOrLeft) const {
  return askTable(tableId_, [&](const KxDbTable& table) {
    // A data link that spans the selected line and the one beside it would be split by an
    // insertion there, so that side is ruled out.
    const bool isBefore = sideOf(table, lines, aboveOrLeft) == TableSide::Before;
    return lines == TableLines::Rows ? !linkSpansRowBeside(table, range_, isBefore)
                                     : !linkSpansColumnBeside(table, range_, isBefore);
  });
}

bool KxEdTableInplaceEditor::canDelete(TableLines lines) const {
  return askTable(tableId_,
                  [&](const KxDbTable& table) { return canDeleteRowsOrColumns(table, range_, lines); });
}

bool KxEdTableInplaceEditor::canMergeCells() const {
  return askTable(tableId_, [&](const KxDbTable& table) { return canMergeRange(table, range_); });
}

bool KxEdTableInplaceEditor::canUnmergeCells() const {
  return askTable(tableId_, [&](const KxDbTable& table) { return canUnmergeRange(table, range_); });
}

KxDbObjectPointer<KxDbTable> KxEdTableInplaceEditor::openToChange() const {
  // A range with an unset side opens the null id, which gives no table. Callers therefore need
  // just one test for both a missing range and a table that can't be written.
  return KxDbObjectPointer<KxDbTable>(hasUnsetSide(range_) ? KxDbObjectId() : tableId_, KxDb::kForWrite);
}

void KxEdTableInplaceEditor::insertLines(TableLines lines, bool aboveOrLeft) {
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table) return;
  // The insertion works on a copy. If it fails, range_ and the selection stay as they were.
  TableCellRange range = range_;
  if (insertBesideRange(*table, range, lines, sideOf(*table, lines, aboveOrLeft)) == Kstx::eOk)
    selectIn(*table, range);
  // Write access is given up before afterOperation, so that it meets a closed table. The other
  // changes here keep the same order.
  table.close();
  afterOperation();
}

void KxEdTableInplaceEditor::deleteLines(TableLines lines) {
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table) return;
  TableCellRange range = range_;
  deleteLinesOfRange(*table, range, lines);
  // Fields are updated while the table is still open to write, after the deletion has moved the
  // cells.
  updateFields(*table);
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
  // The redraw needs the new layout of the separated cells, so the table is recomputed first.
  table->recompute(true);
  redrawSelection(*table, true);
  table.close();
  updateToolbar();
}

void KxEdTableInplaceEditor::sizeEqually(TableLines lines) {
  // Goes by id, so this method holds no open table when it calls refresh.
  sizeRangeEquallyById(tableId_, range_, lines);
  refresh();
}
