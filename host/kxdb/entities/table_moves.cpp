/*
 * Rearranges rows inside a range and takes merged blocks and formulas along. The new places of the
 * merged blocks are worked out first, since they can forbid the move. Cells that move are then
 * taken out of the sorted list, gathered in a map by place and put back, before the merges and the
 * cell names in formulas follow.
 */
#include <algorithm>
#include <map>

#include "host/kxdb/entities/moved_merges.h"
#include "host/kxdb/entities/range_pieces.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/moved_cells.h"
#include "host/kxdb/fields/text_field.h"

// Rows that change places within a part of the table.

namespace {

void moveMerges(KxArray<KxCellRange>& blocks, const std::vector<MovedMerge>& moved) {
  KxArray<KxCellRange> now;
  for (const KxCellRange& block : blocks) {
    const auto merge = std::find_if(moved.begin(), moved.end(),
                                    [&](const MovedMerge& each) { return each.before == block; });
    const KxCellRange place = merge == moved.end() ? block : merge->now;
    // A block that has shrunk to a single cell is no longer a merge and is dropped.
    if (place != firstOf(place)) now.append(place);
  }
  if (now != blocks) blocks = now;
}

}  // namespace

Kstx::ErrorStatus KxDbTable::moveRows(const KxCellRange& within, const std::vector<int>& to, int lastFilled) {
  const int first = within.topRow;
  if (!TableSoundness(numRows(), numColumns()).isInside(within) ||
      static_cast<int>(to.size()) != within.bottomRow - first + 1)
    return Kstx::eOutOfRange;
  // Comes before beginShapeChange(), so a refused move leaves the table untouched. Entries of "to"
  // count from the first row of the range: with first = 3 and to = {2, 0, 1}, row 3 goes to row 5.
  const auto merges = movedMerges(*this, {within, to, lastFilled});
  if (!merges) return Kstx::eInvalidInput;
  const Kstx::ErrorStatus status = beginShapeChange();
  if (status != Kstx::eOk) return status;

  // Lines around a cell stay, and so does the look of an empty one.
  std::map<std::pair<int, int>, KxDbTableCell> cells;
  std::vector<KxDbTableCell> moved;
  KxArray<KxDbObjectId> lost;
  // Runs backward because removeAt() shifts only the cells behind i, which have been dealt with.
  for (int i = cells_.length(); i-- > 0;) {
    const KxDbTableCell cell = std::as_const(cells_)[i];
    const KxCellRange place = cellAt(cell.row, cell.column);
    if (!isRangeWithin(place, within)) continue;
    const int row = cell.row - first;
    int now = to[static_cast<std::size_t>(row)];
    const auto merge = std::find_if(merges->begin(), merges->end(),
                                    [&](const MovedMerge& each) { return doRangesMeet(each.before, place); });
    if (merge != merges->end()) {
      const bool isShown = place == firstOf(merge->before);
      // In a block that moves, only the first cell goes along. The covered ones get -1, which
      // empties them and gives up their fields.
      now = merge->now == merge->before ? row : isShown ? merge->now.topRow - first : -1;
    }
    if (now == row) continue;
    cells_.removeAt(i);
    KxDbTableCell& left = cells[{cell.row, cell.column}] = cell;
    left.contents.removeAll();
    left.background = KxDb::kCellBackgroundOfStyle;
    if (now < 0)
      for (const KxDbCellContent& content : cell.contents) lost.append(content.field);
    else
      moved.emplace_back(cell).row = first + now;
  }
  for (KxDbTableCell& cell : moved) {
    KxDbTableCell& there = cells[{cell.row, cell.column}];
    // Lines belong to the place, so the newcomer takes those that the former cell left there, not
    // its own.
    cell.edges = there.edges;
    there = cell;
  }
  for (const auto& [place, cell] : cells) {
    const auto next = cells_.from(place.first, place.second);
    // A cell that never left its place wins over the entry in the map; otherwise "next" is where
    // the entry is inserted to keep the order.
    const bool isTaken = next != cells_.end() && std::pair(next->row, next->column) == place;
    if (!isTaken) cells_.insertAt(static_cast<int>(next - cells_.begin()), cell);
  }
  moveMerges(merges_, *merges);
  dropFields(lost);

  followMovedCells(*this, [&](const KxDbField&, const NamedByFormula& byFormula) {
    KxCellRange named = byFormula.cells;
    for (const MovedMerge& merge : *merges)
      if (named == firstOf(merge.before)) return std::vector{firstOf(merge.now)};
    // Only names within one row follow the move. A range over several rows keeps its rows, as
    // these may end up apart.
    if (named.topRow == named.bottomRow && isRangeWithin(named, within))
      named.topRow = named.bottomRow = first + to[static_cast<std::size_t>(named.topRow - first)];
    return std::vector{named};
  });
  return status;
}
