/*
 * Works out where merged blocks end up when rows of a table part change places. Each block that
 * meets the part gets a new range from placeOf and is checked on its own by isFree. Only then are
 * the new ranges compared with each other and with the loose cells. One failure gives no result at
 * all, and the table itself is only read.
 */
#include "host/kxdb/entities/moved_merges.h"

#include <algorithm>

#include "host/kxdb/entities/table_soundness.h"

namespace {

class MergeMoves {
 public:
  MergeMoves(const KxDbTable& table, const MovedRows& rows)
      : table_(table), rows_(rows), start_(rows.within.topRow) {}

  std::optional<std::vector<MovedMerge>> run() const {
    std::vector<MovedMerge> merges;
    for (const KxCellRange& block : table_.merges()) {
      if (!doRangesMeet(block, rows_.within)) continue;
      merges.push_back({block, placeOf(block)});
      if (!isFree(block, merges.back().now)) return std::nullopt;
    }
    if (!areApart(merges) || isAnythingCovered(merges)) return std::nullopt;
    return merges;
  }

 private:
  // The places in rows_.to count from the first row of the part, not of the table: with a start of
  // 3, row 5 is entry 2, and the result needs the start added again.
  int target(int row) const { return rows_.to[static_cast<std::size_t>(row - start_)]; }
  int lastFilled() const { return start_ + rows_.lastFilled; }
  bool hasRow(const KxCellRange& block, int row) const {
    return row >= block.topRow && row <= block.bottomRow;
  }

  // Whether only its own rows move.
  bool isBesideAll(const KxCellRange& block) const {
    // Only filled rows are looked at; where the empty ones below them go doesn't matter here.
    for (int row = start_; row <= lastFilled(); ++row)
      if (!hasRow(block, row) && target(row) != row - start_) return false;
    return true;
  }

  KxCellRange placeOf(const KxCellRange& block) const {
    const int first = block.topRow, last = block.bottomRow;
    // A block that sticks out of the part stays where it is, and isFree accepts it as unmoved.
    if (first < start_ || last > rows_.within.bottomRow) return block;
    KxCellRange now = block;
    if (first > lastFilled()) {  // it only makes room for the others
      // It never moves up. With a start of 0 and filled rows up to 4, a block on rows 6 to 7 whose
      // first row goes to 8 moves by 2, to rows 8 to 9.
      const int by = std::max(target(first), first - start_) - (first - start_);
      now.topRow += by;
      now.bottomRow += by;
      return now;
    }
    int lowest = target(first), highest = lowest;
    // The block spans from the lowest to the highest place of its filled rows. If rows 2 and 3 go
    // to 1 and 4, it covers 1 to 4 and takes in what is new between them.
    for (int row = first; row <= std::min(last, lastFilled()); ++row) {
      lowest = std::min(lowest, target(row));
      highest = std::max(highest, target(row));
    }
    // A block that ends in empty rows keeps at least its old bottom, since those rows have no
    // contents that could tell where it should end.
    const bool staysAtTop = isBesideAll(block), staysAtBottom = last > lastFilled() || staysAtTop;
    now.topRow = staysAtTop ? first : start_ + lowest;
    now.bottomRow = staysAtBottom ? std::max(last, start_ + highest) : start_ + highest;
    return now;
  }

  // No other rows have got between its own ones, and it doesn't reach into what stays.
  bool isFree(const KxCellRange& block, const KxCellRange& now) const {
    if (now == block) return true;
    if (!isRangeWithin(block, rows_.within) || !isRangeWithin(now, rows_.within)) return false;
    // A filled row from elsewhere that lands inside the new range would be swallowed by the block,
    // so the move is refused.
    for (int row = start_; row <= lastFilled(); ++row)
      if (!hasRow(block, row) && hasRow(now, start_ + target(row))) return false;
    return true;
  }

  static bool areApart(const std::vector<MovedMerge>& merges) {
    for (std::size_t i = 0; i < merges.size(); ++i)
      for (std::size_t k = 0; k < i; ++k)
        if (doRangesMeet(merges[i].now, merges[k].now)) return false;
    return true;
  }

  bool isAnythingCovered(const std::vector<MovedMerge>& merges) const {
    const auto is = [&](auto meets) { return std::any_of(merges.begin(), merges.end(), meets); };
    if (merges.empty()) return false;
    for (const KxDbTableCell& cell : table_.cells()) {
      KxCellRange place = cellAt(cell.row, cell.column);
      // Empty cells lose nothing, those outside the part don't move, and those under a block go
      // along with it. What remains are loose cells with contents, which a block must not hide at
      // their new place.
      if (cell.contents.isEmpty() || !isRangeWithin(place, rows_.within) ||
          is([&](const MovedMerge& merge) { return doRangesMeet(merge.before, place); }))
        continue;
      place.topRow = place.bottomRow = start_ + target(place.topRow);
      if (is([&](const MovedMerge& merge) { return doRangesMeet(merge.now, place); })) return true;
    }
    return false;
  }

  const KxDbTable& table_;
  const MovedRows& rows_;
  const int start_;
};

}  // namespace

std::optional<std::vector<MovedMerge>> movedMerges(const KxDbTable& table, const MovedRows& rows) {
  return MergeMoves(table, rows).run();
}
