/*
 * Moves the selection from cell to cell for the keys. Each move opens the table, works out the
 * target from the top left cell of range_, and passes the open table to moveTo, which selects,
 * closes and updates the toolbar. Single steps then also report to the table service; jumps to the
 * end of a row or column don't.
 */
#include "access/named_service.h"
#include "kxcore/table_service.h"
#include "kxdb/open.h"
#include "tables/cells/cell_navigation.h"
#include "tables/editor/table_editor.h"

namespace {

// The row above or below in terms of the table's own numbers, among those that the fragment shows together.
// The fragment becomes the one that shows it.
int adjacentRow(const TableBreaks& breaks, int row, bool isForward, int& fragment) {
  // A label row that the fragment repeats from elsewhere moves only among those labels, and the
  // fragment stays. With labels 0 and 1 above rows 10 to 19, forward from 0 gives 1, and forward
  // from 1 stays at 1 because 2 is no label.
  const int next = isForward ? row + 1 : row - 1;
  for (const KxArray<int>& labels : {breaks.topLabelsOf(fragment), breaks.bottomLabelsOf(fragment)})
    if (!breaks.fragments[fragment].contains(row) && labels.contains(row))
      return labels.contains(next) ? next : row;
  fragment = breaks.fragmentShowingRow(next, -1);
  return next;
}

}  // namespace

// Takes over the open table, so that it is closed before the toolbar and the host are brought up
// to date.
void KxEdTableInplaceEditor::moveTo(KxDbObjectPointer<KxDbTable> table, const TableCellRange& range) {
  selectIn(*table, range);
  table.close();
  refreshToolbar();
  afterOperation();
}

void KxEdTableInplaceEditor::tellOfMove() {
  if (auto* service = namedService<CVrTableService>(CVrTableService::kName))
    service->runOperation(tableId_, range_, fragment_, CVrTableService::kSelectionMoved);
}

void KxEdTableInplaceEditor::moveToNextCell(bool forward) {
  KxDbObjectPointer<KxDbTable> table(tableId_);
  if (!table) return;
  CellCursor cursor{table.get(), range_.topRow, range_.leftColumn};
  TableCellRange next;
  if (findAdjacentCell(cursor, forward, next, fragment_) == CellStep::Invalid) return;
  moveTo(std::move(table), next);
  tellOfMove();
}

// At the edge of the table only a selection of several columns changes: to its first cell.
void KxEdTableInplaceEditor::moveVertically(bool down) {
  KxDbObjectPointer<KxDbTable> table(tableId_);
  if (!table || !isRangeInsideTable(range_, *table)) return;
  // Forward means towards higher row numbers. Where rows run upwards, the key for down therefore
  // leads to the lower number.
  const bool isForward = down == (table->flowDirection() == KxDbTable::kRowsRunDown);
  const TableCellRange block = blockAt(*table, range_.topRow, range_.leftColumn);
  // Forward leaves from the last row of the block: one that covers rows 2 to 4 leads to 5, not to
  // 3.
  int row = isForward ? block.bottomRow : range_.topRow;
  if (row == (isForward ? table->numRows() - 1 : 0)) {
    if (range_.leftColumn == range_.rightColumn) return;
  } else {
    const TableBreaks breaks(*table);
    // adjacentRow uses fragment_ as an index, and it starts out as -1, so the fragment that shows
    // the row has to be found first.
    fragment_ = breaks.fragmentShowingRow(row, fragment_);
    row = adjacentRow(breaks, row, isForward, fragment_);
  }
  const TableCellRange next = blockAt(*table, row, range_.leftColumn);
  moveTo(std::move(table), next);
  tellOfMove();
}

void KxEdTableInplaceEditor::moveToRowEnd(bool first) {
  KxDbObjectPointer<KxDbTable> table(tableId_);
  if (!table || !table->has(range_.topRow, range_.leftColumn)) return;
  // With six columns the target is column 0 or 5, widened to the block that holds that cell.
  const TableCellRange end = blockAt(*table, range_.topRow, first ? 0 : table->numColumns() - 1);
  moveTo(std::move(table), end);
}

void KxEdTableInplaceEditor::moveToColumnEnd(bool first) {
  KxDbObjectPointer<KxDbTable> table(tableId_);
  if (!table || !table->has(range_.topRow, range_.leftColumn)) return;
  const TableCellRange end = blockAt(*table, first ? 0 : table->numRows() - 1, range_.leftColumn);
  moveTo(std::move(table), end);
}
