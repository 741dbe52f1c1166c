/*
 * Looks through a range row by row and stops at the first cell with a content lock, so the message
 * appears at most once. An unset side means no locks.
 */
#include "tables/copying/cell_locks.h"

#include "tables/copying/paste_messages.h"

bool rangeHasLockedCells(const KxDbTable& table, const TableCellRange& range, bool showMessage) {
  if (hasUnsetSide(range)) return false;
  for (int row = range.topRow; row <= range.bottomRow; ++row)
    for (int column = range.leftColumn; column <= range.rightColumn; ++column) {
      if (!(table.cellState(row, column) & kContentLockBits)) continue;
      if (showMessage) showLockedCellsMessage();
      return true;
    }
  return false;
}
