/*
 * Starts editing a table in place, from a given range, from picked points or from a header of rows
 * or columns. Each way checks its input and lets go of the table before it applies a selection,
 * and all end in startEditing, which marks the editor and the message filter as active. A call
 * that answers kNotDone has left the editor's table, fragment and selection alone.
 */
#include <cstdlib>

#include "kxdb/open.h"
#include "tables/cells/cell_picking.h"
#include "tables/editor/message_filter.h"
#include "tables/editor/table_editor.h"

namespace {

// The table's row that is shown as the given one of all that its fragments show, one below the other.
int shownRow(const TableBreaks& breaks, int place) {
  // Goes through the lists in the order they are shown and takes off the length of each one
  // passed. If the first fragment shows rows 0 to 3 and the second repeats row 0 above rows 4 to
  // 6, place 4 is row 0 again and place 5 is row 4. A place behind the last gives row 0.
  for (int fragment = 0; fragment < breaks.count(); ++fragment)
    for (const KxArray<int>& rows :
         {breaks.topLabelsOf(fragment), breaks.fragments[fragment], breaks.bottomLabelsOf(fragment)}) {
      if (place < rows.length()) return rows[std::max(place, 0)];
      place -= rows.length();
    }
  return 0;
}

// The first and the last of the numbers that the test takes; all of them when it takes none.
template <typename Test>
std::pair<int, int> ends(int first, int last, Test isTaken) {
  // Only the ends are trimmed; a refused number between two taken ones stays inside. Of 0 to 4
  // with 0 and 1 refused, 2 to 4 remain. If all are refused, from runs past last and the full span
  // is returned.
  int from = first, to = last;
  while (from <= last && !isTaken(from)) ++from;
  while (to >= first && !isTaken(to)) --to;
  return from > last ? std::pair(first, last) : std::pair(from, to);
}

TableCellRange rangeOfHeader(const KxDbTable& table, const TableBreaks& breaks, int kind, int index,
                             int fragment) {
  // The fragment must exist, which beginEditByHeader checks before it calls.
  const KxArray<int>& own = breaks.fragments[fragment];
  const int lastColumn = table.numColumns() - 1;
  if (kind == KxDbTable::kHitCorner) return {*own.begin(), 0, own.last(), lastColumn};
  if (kind == KxDbTable::kHitRow) {
    // For a row header the index is a place among the rows shown in all fragments, not a row
    // number of the table.
    const int row = shownRow(breaks, index);
    const auto [left, right] =
        ends(0, lastColumn, [&](int column) { return !table.isMergedCell(row, column); });
    return {row, left, row, right};
  }
  // The empty range stands for no header, and the caller turns it down through hasUnsetSide.
  if (kind != KxDbTable::kHitColumn || index < 0 || index > lastColumn) return {};
  const auto [top, bottom] =
      ends(*own.begin(), own.last(), [&](int row) { return !table.isMergedCell(row, index); });
  return {top, index, bottom, index};
}

}  // namespace

int KxEdTableInplaceEditor::startEditing() {
  selectTableAsPickfirst();
  isEditing_ = true;
  if (CKxTableMsgFilter* filter = CKxTableMsgFilter::current()) filter->isEditActive = true;
  return kDone;
}

void KxEdTableInplaceEditor::goToTable(KxDbObjectId table) {
  // Has to run while tableId_ still names the table that is left.
  if (tableId_ != table) unhighlight();
  tableId_ = table;
}

// The selection is applied again for the new toolbar to show its state.
int KxEdTableInplaceEditor::editRange(KxDbObjectId table, bool showsToolbar, const TableCellRange& range) {
  goToTable(table);
  applySelection(range);
  if (showsToolbar && showToolbar(true)) placeToolbar();
  applySelection(range);
  return startEditing();
}

int KxEdTableInplaceEditor::beginEdit(KxDbObjectId table, bool showsToolbar, const TableCellRange& range) {
  if (hasUnsetSide(range) || !KxDbObjectPointer<KxDbTable>(table)) return kNotDone;
  return editRange(table, showsToolbar, range);
}

int KxEdTableInplaceEditor::beginEditAtPoint(KxDbObjectId tableId, bool showsToolbar,
                                             const TablePoints* points) {
  KxDbObjectPointer<KxDbTable> table(tableId);
  if (!table || (points && points->isEmpty())) return kNotDone;
  // No points at all means editing without picking a cell, so no selection is applied. An empty
  // list was turned down above.
  if (!points) {
    table.close();
    goToTable(tableId);
    return startEditing();
  }
  TableCellRange range;
  // Worked on as a copy, so that a pick that fails leaves fragment_ as it was.
  int fragment = fragment_;
  if (!pickTableCell(*table, *points, range, fragment)) return kNotDone;
  table.close();
  fragment_ = fragment;
  return editRange(tableId, showsToolbar, range);
}

int KxEdTableInplaceEditor::beginEditByHeader(int kind, int index, bool, int fragment,
                                              const TablePoints* points) {
  if (!tableId_.isValid() || (points && points->isEmpty())) return kNotDone;
  KxDbObjectPointer<KxDbTable> table(tableId_);
  if (!table) return points ? kNotDone : startEditing();
  const TableBreaks breaks(*table);
  if (fragment < 0 || fragment >= breaks.count()) return kNotDone;
  if (!points) {
    fragment_ = fragment;
    table.close();
    return startEditing();
  }
  const TableCellRange header = rangeOfHeader(*table, breaks, kind, index, fragment);
  TableCellRange range;
  // The header's range is where the drag starts; the points can extend it to further rows or
  // columns.
  if (hasUnsetSide(header) || !extendRangeByDrag(*table, header, *points, range, fragment)) return kNotDone;
  table.close();
  fragment_ = fragment;
  // Applied directly and not through editRange, as the table stays the same and the toolbar isn't
  // to be touched.
  applySelection(range);
  return startEditing();
}
