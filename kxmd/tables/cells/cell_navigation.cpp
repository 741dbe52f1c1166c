#include "tables/cells/cell_navigation.h"

#include <optional>

#include "tables/cells/table_breaks.h"

namespace {

// The first block from a cell on that begins there or later.
std::optional<TableCellRange> nextBlock(const KxDbTable& table, int row, int column) {
  TableCellRange block;
  for (; row < table.numRows(); ++row, column = 0)
    for (; column < table.numColumns(); column = block.rightColumn + 1) {
      block = blockAt(table, row, column);
      if (block.topRow == row && block.leftColumn == column) return block;
    }
  return std::nullopt;
}

// The same backwards, for blocks that begin in the row where they are met.
TableCellRange blockBefore(const KxDbTable& table, int row, int column) {
  TableCellRange block;
  for (; row >= 0; --row, column = table.numColumns() - 1)
    for (; column >= 0; column = block.leftColumn - 1) {
      block = blockAt(table, row, column);
      if (block.topRow == row) return block;
    }
  return block;
}

// None where the table ends.
std::optional<TableCellRange> blockBeside(const KxDbTable& table, int row, int column, bool forward) {
  const int lastRow = table.numRows() - 1, lastColumn = table.numColumns() - 1;
  if (forward) {
    if (column < lastColumn) return nextBlock(table, row, column + 1);
    return row < lastRow ? nextBlock(table, row + 1, 0) : std::nullopt;
  }
  if (column > 0) return blockBefore(table, row, column - 1);
  return row > 0 ? std::optional(blockBefore(table, row - 1, lastColumn)) : std::nullopt;
}

}  // namespace

CellStep findAdjacentCell(CellCursor& cursor, bool forward, TableCellRange& range, int& fragment) {
  range = {};
  if (!cursor.table || !cursor.table->has(cursor.row, cursor.column)) return CellStep::Invalid;
  const KxDbTable& table = *cursor.table;
  const TableBreaks breaks(table);
  fragment = breaks.fragmentShowingRow(cursor.row, fragment);
  const auto beside = blockBeside(table, cursor.row, cursor.column, forward);
  range = beside.value_or(blockAt(table, cursor.row, cursor.column));

  const bool startsInLabels = !breaks.fragments[fragment].contains(cursor.row);
  if (!startsInLabels)
    fragment = breaks.fragmentShowingRow(range.topRow, -1);
  else if (!breaks.rowsAround(fragment, cursor.row).contains(range.topRow))
    range = blockAt(table, cursor.row, cursor.column);
  cursor.row = range.topRow;
  cursor.column = range.leftColumn;
  const TableCellRange end = forward ? TableCellRange{table.numRows() - 1, table.numColumns() - 1, 0, 0}
                                     : TableCellRange{0, 0, 0, 0};
  const bool isThere = cursor.row == end.topRow && cursor.column == end.leftColumn;
  return isThere || !beside ? CellStep::AtEnd : CellStep::Moved;
}
