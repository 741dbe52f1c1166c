#include <algorithm>
#include <map>

#include "host/kxdb/entities/moved_merges.h"
#include "host/kxdb/entities/range_pieces.h"
#include "host/kxdb/entities/sum_edges.h"
#include "host/kxdb/entities/table_axis.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/moved_cells.h"
#include "host/kxdb/fields/text_field.h"

// Rows and columns that change places within a part of the table.

namespace {

std::vector<std::pair<int, int>> stretchesOf(const std::vector<bool>& isMeant) {
  std::vector<std::pair<int, int>> ranges;
  for (int line = 0; line < static_cast<int>(isMeant.size()); ++line) {
    if (!isMeant[static_cast<std::size_t>(line)]) continue;
    if (!ranges.empty() && ranges.back().second == line - 1)
      ranges.back().second = line;
    else
      ranges.emplace_back(line, line);
  }
  return ranges;
}

void moveMerges(KxArray<KxCellRange>& blocks, const std::vector<MovedMerge>& moved) {
  KxArray<KxCellRange> now;
  for (const KxCellRange& block : blocks) {
    const auto merge = std::find_if(moved.begin(), moved.end(),
                                    [&](const MovedMerge& each) { return each.before == block; });
    const std::optional<KxCellRange> place = merge == moved.end() ? block : merge->now;
    if (place && *place != firstOf(*place)) now.append(*place);
  }
  if (now != blocks) blocks = now;
}

}  // namespace

Kstx::ErrorStatus KxDbTable::moveLines(const Axis& axis, const KxCellRange& within,
                                       const std::vector<int>& to, FilledLines filled) {
  const int first = within.*axis.first;
  if (!TableSoundness(numRows(), numColumns()).isInside(within) ||
      static_cast<int>(to.size()) != within.*axis.last - first + 1)
    return Kstx::eOutOfRange;
  const MovedLines lines{axis.first, axis.last, within, to, filled.before};
  const auto merges = movedMerges(*this, lines);
  if (!merges) return Kstx::eInvalidInput;
  const Kstx::ErrorStatus status = beginShapeChange();
  if (status != Kstx::eOk) return status;

  // Lines around a cell stay, and so does the look of an empty one.
  std::map<std::pair<int, int>, KxDbTableCell> cells;
  std::vector<KxDbTableCell> moved;
  KxArray<KxDbObjectId> lost;
  for (int i = cells_.length(); i-- > 0;) {
    const KxDbTableCell cell = std::as_const(cells_)[i];
    const KxCellRange place = cellAt(cell.row, cell.column);
    if (!isRangeWithin(place, within)) continue;
    const int line = cell.*axis.place - first;
    int now = to[static_cast<std::size_t>(line)];
    const auto merge = std::find_if(merges->begin(), merges->end(),
                                    [&](const MovedMerge& each) { return doRangesMeet(each.before, place); });
    if (merge != merges->end()) {
      const bool isShown = place == firstOf(merge->before);
      now = merge->now == merge->before ? line
            : isShown && merge->now     ? (*merge->now).*axis.first - first
                                        : -1;
    }
    if (now == line) continue;
    cells_.removeAt(i);
    KxDbTableCell& left = cells[{cell.row, cell.column}] = cell;
    left.contents.removeAll();
    left.background = KxDb::kCellBackgroundOfStyle;
    if (now < 0)
      for (const KxDbCellContent& content : cell.contents) lost.append(content.field);
    else
      (moved.emplace_back(cell)).*axis.place = first + now;
  }
  for (KxDbTableCell& cell : moved) {
    KxDbTableCell& there = cells[{cell.row, cell.column}];
    cell.edges = there.edges;
    there = cell;
  }
  for (const auto& [place, cell] : cells) {
    const auto next = cells_.from(place.first, place.second);
    const bool isTaken = next != cells_.end() && std::pair(next->row, next->column) == place;
    if (!isTaken) cells_.insertAt(static_cast<int>(next - cells_.begin()), cell);
  }
  moveMerges(merges_, *merges);
  dropFields(lost);

  // What a formula names of them goes along, and the new ones among these are named too. Who names all up to
  // the last one that is filled goes on to do so.
  const auto count = static_cast<int>((this->*axis.lines).length());
  std::vector<bool> isNew(static_cast<std::size_t>(count));
  for (std::size_t i = 0; i < to.size(); ++i)
    isNew[static_cast<std::size_t>(first) + i] =
        std::find(to.begin(), to.end(), static_cast<int>(i)) == to.end();
  KxCellRange across = within;
  across.*axis.first = 0;
  across.*axis.last = count - 1;
  const auto lineNow = [&](int line) {
    if (line < first || line > within.*axis.last) return line;
    const int now = to[static_cast<std::size_t>(line - first)];
    return now < 0 ? now : first + now;
  };
  const SumEdges edges(*this, lines, isNew, first + filled.now);
  followMovedCells(*this, [&](const KxDbField&, const NamedByFormula& byFormula) {
    const KxCellRange& named = byFormula.cells;
    const std::vector<KxCellRange>& sum = byFormula.sum;
    const int from = named.*axis.first, last = named.*axis.last;
    std::vector<KxCellRange> ranges;
    if (!isRangeWithin(named, across)) return std::vector{named};
    for (const MovedMerge& merge : *merges)
      if (merge.now && named == firstOf(merge.before)) return std::vector{firstOf(*merge.now)};
    std::vector<bool> isNamed(static_cast<std::size_t>(count));
    int lowest = from <= first ? from : count, highest = -1;
    if (last >= first + filled.before) highest = std::max(last, first + filled.now);
    for (int line = from; line <= last; ++line)
      if (const int now = lineNow(line); now >= 0) {
        isNamed[static_cast<std::size_t>(now)] = true;
        lowest = std::min(lowest, now);
        highest = std::max(highest, now);
      }
    if (!sum.empty() && lowest <= highest) {
      lowest = edges.first(lowest, sum);
      highest = edges.last(highest, sum);
    }
    for (int line = lowest; !sum.empty() && line <= highest; ++line)
      if (isNew[static_cast<std::size_t>(line)]) isNamed[static_cast<std::size_t>(line)] = true;
    for (const auto& [start, end] : stretchesOf(isNamed)) {
      ranges.push_back(named);
      ranges.back().*axis.first = start;
      ranges.back().*axis.last = end;
    }
    for (const MovedMerge& merge : *merges)
      if (merge.now && merge.now != merge.before) followBlock(ranges, named, merge.before, *merge.now, *this);
    // Another line may stand there now. Who names one that was empty waits for what will come into it.
    const bool wasFilled = from <= first + filled.before;
    return ranges.empty() && !wasFilled ? std::vector{named} : ranges;
  });
  return status;
}

Kstx::ErrorStatus KxDbTable::moveRows(const KxCellRange& within, const std::vector<int>& to,
                                      FilledLines filled) {
  return moveLines(rowAxis(), within, to, filled);
}
Kstx::ErrorStatus KxDbTable::moveColumns(const KxCellRange& within, const std::vector<int>& to,
                                         FilledLines filled) {
  return moveLines(columnAxis(), within, to, filled);
}
