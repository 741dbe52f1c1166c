#include "host/kxdb/fields/counted_cells.h"

// To look through all cells takes as long as to ask a few of them.
bool CountedCells::isWorthKeeping(const KxCellRange& range) {
  constexpr double kCellsForOneAsked = 30;
  if (!columns_.empty()) return true;
  visited_ += (range.bottomRow - range.topRow + 1.0) * (range.rightColumn - range.leftColumn + 1.0);
  if (visited_ * kCellsForOneAsked < table_.cells().length()) return false;
  keep();
  return true;
}

void CountedCells::keep() {
  columns_.resize(static_cast<std::size_t>(table_.numColumns()));
  for (const KxDbTableCell& cell : table_.cells())
    if (!cell.contents.isEmpty())
      columns_[static_cast<std::size_t>(cell.column)].push_back({.row = cell.row});
}
