#include "host/kxdb/entities/moved_merges.h"

#include <algorithm>

#include "host/kxdb/entities/range_pieces.h"
#include "host/kxdb/entities/table_soundness.h"

namespace {

class MergeMoves {
 public:
  MergeMoves(const KxDbTable& table, const MovedLines& lines)
      : table_(table), lines_(lines), start_(lines.within.*lines.first) {}

  std::optional<std::vector<MovedMerge>> run() const {
    std::vector<MovedMerge> merges;
    for (const KxCellRange& block : table_.merges()) {
      if (!doRangesMeet(block, lines_.within)) continue;
      merges.push_back({block, placeOf(block)});
      if (merges.back().now && !isFree(block, *merges.back().now)) return std::nullopt;
    }
    if (!areApart(merges) || isAnythingCovered(merges)) return std::nullopt;
    return merges;
  }

 private:
  int target(int line) const { return lines_.to[static_cast<std::size_t>(line - start_)]; }
  int lastFilled() const { return start_ + lines_.lastFilled; }
  bool hasLine(const KxCellRange& block, int line) const {
    return line >= block.*lines_.first && line <= block.*lines_.last;
  }

  // Whether only its own lines move.
  bool isBesideAll(const KxCellRange& block) const {
    for (int line = start_; line <= lastFilled(); ++line)
      if (!hasLine(block, line) && target(line) != line - start_) return false;
    return true;
  }

  std::optional<KxCellRange> placeOf(const KxCellRange& block) const {
    const int first = block.*lines_.first, last = block.*lines_.last;
    if (first < start_ || last > lines_.within.*lines_.last) return block;
    KxCellRange now = block;
    if (first > lastFilled()) {  // it only makes room for the others
      const int by = std::max(target(first), first - start_) - (first - start_);
      now.*lines_.first += by;
      now.*lines_.last += by;
      return now;
    }
    int lowest = -1, highest = -1;
    for (int line = first; line <= std::min(last, lastFilled()); ++line) {
      const int to = target(line);
      if (to < 0) continue;
      lowest = lowest < 0 ? to : std::min(lowest, to);
      highest = std::max(highest, to);
    }
    const bool staysAtTop = isBesideAll(block), staysAtBottom = last > lastFilled() || staysAtTop;
    if (lowest < 0 && !staysAtTop) return std::nullopt;
    now.*lines_.first = staysAtTop ? first : start_ + lowest;
    now.*lines_.last = staysAtBottom ? std::max(last, start_ + highest) : start_ + highest;
    return now;
  }

  // No other lines have got between its own ones, and it doesn't reach into what stays.
  bool isFree(const KxCellRange& block, const KxCellRange& now) const {
    if (now == block) return true;
    if (!isRangeWithin(block, lines_.within) || !isRangeWithin(now, lines_.within)) return false;
    for (int line = start_; line <= lastFilled(); ++line)
      if (!hasLine(block, line) && target(line) >= 0 && hasLine(now, start_ + target(line))) return false;
    return true;
  }

  static bool areApart(const std::vector<MovedMerge>& merges) {
    for (std::size_t i = 0; i < merges.size(); ++i)
      for (std::size_t k = 0; k < i; ++k)
        if (merges[i].now && merges[k].now && doRangesMeet(*merges[i].now, *merges[k].now)) return false;
    return true;
  }

  bool isAnythingCovered(const std::vector<MovedMerge>& merges) const {
    const auto is = [&](auto meets) { return std::any_of(merges.begin(), merges.end(), meets); };
    if (merges.empty()) return false;
    for (const KxDbTableCell& cell : table_.cells()) {
      KxCellRange place = cellAt(cell.row, cell.column);
      if (cell.contents.isEmpty() || !isRangeWithin(place, lines_.within) ||
          is([&](const MovedMerge& merge) { return doRangesMeet(merge.before, place); }))
        continue;
      const int to = target(place.*lines_.first);
      place.*lines_.first = place.*lines_.last = start_ + to;
      if (to >= 0 &&
          is([&](const MovedMerge& merge) { return merge.now && doRangesMeet(*merge.now, place); }))
        return true;
    }
    return false;
  }

  const KxDbTable& table_;
  const MovedLines& lines_;
  const int start_;
};

}  // namespace

std::optional<std::vector<MovedMerge>> movedMerges(const KxDbTable& table, const MovedLines& lines) {
  return MergeMoves(table, lines).run();
}
