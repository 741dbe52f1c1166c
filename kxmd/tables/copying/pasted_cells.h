#pragma once

#include <algorithm>

#include "tables/cells/cell_queries.h"
#include "tables/copying/cell_locks.h"

// Calls the function for each cell that was pasted into a table, with its place and that of the copied one.
// The cells stand there as from the first of the selected ones; a single cell has gone into each of these.
template <typename Function>
void forEachPastedCell(const KxDbTable& target, const TableCellRange& from, const TableCellRange& selected,
                       Function function) {
  const int rows = from.bottomRow - from.topRow, columns = from.rightColumn - from.leftColumn;
  const TableCellRange pasted = rows == 0 && columns == 0
                                    ? selected
                                    : TableCellRange{selected.topRow, selected.leftColumn,
                                                     selected.topRow + rows, selected.leftColumn + columns};
  forEachCellInRange(pasted, [&](const TableCellRange& cell) {
    const int row = cell.topRow, column = cell.leftColumn;
    const TableCellRange block = blockAt(target, row, column);
    const bool isHidden = block.topRow != row || block.leftColumn != column;
    if (!isHidden && !(target.cellState(row, column) & kContentLockBits))
      function(row, column, from.topRow + std::min(row - pasted.topRow, rows),
               from.leftColumn + std::min(column - pasted.leftColumn, columns));
    return true;
  });
}
