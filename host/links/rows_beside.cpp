#include "host/links/rows_beside.h"

#include <algorithm>

#include "host/kxdb/entities/moved_merges.h"
#include "host/kxdb/entities/table_soundness.h"

namespace {

int lastListed(const ListRows& rows) {
  const auto last =
      std::find_if(rows.rbegin(), rows.rend(), [](const ListRow& row) { return row.isFilled(); });
  return static_cast<int>(rows.rend() - last) - 1;
}

}  // namespace

RowsBeside::RowsBeside(const KxDbTable& table, const KxCellRange& linked, int count)
    : table_(table),
      linked_(linked),
      cells_{linked.topRow, 0, linked.topRow + count - 1, table.numColumns() - 1} {
  for (const KxDbTableLink& other : table.links()) {
    if (!doRangesMeet(other.range, cells_)) continue;
    if (other.range.leftColumn > linked.rightColumn)
      cells_.rightColumn = std::min(cells_.rightColumn, other.range.leftColumn - 1);
    else if (other.range.rightColumn < linked.leftColumn)
      cells_.leftColumn = linked.leftColumn;
  }
}

bool RowsBeside::isAnythingBeside(int row) const {
  for (int column = cells_.leftColumn; column <= cells_.rightColumn; ++column) {
    int shownRow = cells_.topRow + row, shownColumn = column;
    table_.isMergedCell(shownRow, column, &shownRow, nullptr, &shownColumn, nullptr);
    if (isBeside(column) && table_.numContents(shownRow, shownColumn) > 0) return true;
  }
  return false;
}

bool RowsBeside::mayMove(const RowMoves& moves, const ListRows& before) const {
  if (moves.areInPlace()) return true;
  const auto merges = movedMerges(table_, {cells_, moves.places(), lastListed(before)});
  return merges && std::none_of(merges->begin(), merges->end(), [&](const MovedMerge& merge) {
           return doRangesMeet(merge.before, linked_) && merge.now != merge.before;
         });
}

void RowsBeside::move(KxDbTable& open, const RowMoves& moves, const ListRows& before) const {
  if (!moves.areInPlace()) open.moveRows(cells_, moves.places(), lastListed(before));
}
