/*
 * Finds the cell that a key leads to from the cell being edited, in a table that may have merged
 * blocks, locked cells and label rows repeated in several fragments. Each search steps from block
 * to block until it meets an unlocked one, or answers none at the edge. place() then adds the
 * fragment in which the cell is to be shown. right() and left() are next() and previous() with a
 * stop at the ends of repeated labels.
 */
#include "text/editor/cell_search.h"

#include "tables/cells/cell_ranges.h"
#include "tables/cells/table_breaks.h"

bool CellSearch::isLocked(int row, int column) const {
  return table_.cellState(row, column) & KxDb::kCellContentLocked;
}

// A row that its fragment doesn't contain can only be shown there as a repeated label. For a row
// in its own fragment the answer is empty, which the callers take as no restriction.
KxArray<int> CellSearch::labelsAround() const {
  const TableBreaks breaks(table_);
  const int fragment = breaks.fragmentShowingRow(from_.row, from_.fragment);
  return breaks.fragments[fragment].contains(from_.row) ? KxArray<int>()
                                                        : breaks.rowsAround(fragment, from_.row);
}

std::optional<CellPlace> CellSearch::place(int row, int column) const {
  // Among repeated labels the search stays in the fragment the user is looking at; elsewhere -1
  // leaves the choice to TableBreaks.
  const int shownIn = labelsAround().isEmpty() ? -1 : from_.fragment;
  return CellPlace{row, column, TableBreaks(table_).fragmentShowingRow(row, shownIn)};
}

std::optional<CellPlace> CellSearch::next() const {
  TableCellRange block = blockAt(table_, from_.row, from_.column);
  // The loop alone would not stop here. From row 3 of a last block that covers rows 3 and 4, it
  // would go on to the cells left of the block in row 4.
  if (block.bottomRow == table_.numRows() - 1 && block.rightColumn == table_.numColumns() - 1)
    return std::nullopt;
  for (int row = from_.row, column = block.rightColumn + 1;; column = block.rightColumn + 1) {
    if (column >= table_.numColumns()) {
      column = 0;
      if (++row == table_.numRows()) return std::nullopt;
    }
    block = blockAt(table_, row, column);
    // A block is taken only at its first cell. One over rows 1 and 2 and columns 0 and 1 is met in
    // row 1; in row 2 its top row differs, and the walk goes on at column 2.
    if (block.topRow == row && block.leftColumn == column && !isLocked(row, column))
      return place(row, column);
  }
}

std::optional<CellPlace> CellSearch::previous() const {
  for (TableCellRange block = blockAt(table_, from_.row, from_.column);;) {
    int row = block.topRow, column = block.leftColumn - 1;
    if (column < 0) {
      column = table_.numColumns() - 1;
      if (--row < 0) return std::nullopt;
    }
    block = blockAt(table_, row, column);
    // Going backwards, a block is met at its right side, so the answer and the next step both
    // start from its first cell.
    if (!isLocked(block.topRow, block.leftColumn)) return place(block.topRow, block.leftColumn);
  }
}

std::optional<CellPlace> CellSearch::vertical(Way way) const {
  const KxArray<int> labels = labelsAround();
  for (TableCellRange block = blockAt(table_, from_.row, from_.column);;) {
    // Stepping from the edge of the block, not from the row of the cell, keeps a tall block from
    // leading back into itself.
    const int row = way == Way::Higher ? block.bottomRow + 1 : block.topRow - 1;
    if (!table_.has(row, block.leftColumn) || (!labels.isEmpty() && !labels.contains(row)))
      return std::nullopt;
    block = blockAt(table_, row, block.leftColumn);
    if (!isLocked(block.topRow, block.leftColumn)) return place(block.topRow, block.leftColumn);
  }
}

std::optional<CellPlace> CellSearch::right() const {
  const TableCellRange block = blockAt(table_, from_.row, from_.column);
  const KxArray<int> labels = labelsAround();
  // With repeated labels in rows 0 and 1 of a table of four columns, the block that reaches row 1
  // and column 3 is the end. next() would go on into rows that are not labels.
  const bool endsLabels =
      !labels.isEmpty() && block.bottomRow >= labels.last() && block.rightColumn == table_.numColumns() - 1;
  return endsLabels ? std::nullopt : next();
}

std::optional<CellPlace> CellSearch::left() const {
  const KxArray<int> labels = labelsAround();
  const bool startsLabels = !labels.isEmpty() && from_.row == labels[0] && from_.column == 0;
  return startsLabels ? std::nullopt : previous();
}

bool CellSearch::isInLastRow() const {
  const TableCellRange block = blockAt(table_, from_.row, from_.column);
  // When rows run up, row 0 is shown at the bottom.
  return table_.flowDirection() == KxDbTable::kRowsRunUp ? block.topRow == 0
                                                         : block.bottomRow == table_.numRows() - 1;
}
