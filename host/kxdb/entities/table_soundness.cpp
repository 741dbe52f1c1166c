/*
 * Checks a table's grid, cells, merges, links and breaks against the row and column counts given
 * to the constructor, and answers only with true or false. The checks are independent of each
 * other and change nothing, so they may be called in any order. Merges and links share one
 * pattern: each range must first lie inside the grid, and only then are the ranges compared for
 * overlap. The free functions above treat both corners of a range as part of it.
 */
#include "host/kxdb/entities/table_soundness.h"

#include <algorithm>
#include <cmath>

#include "kxdb/table.h"

// The bounds are inclusive, so one shared cell is enough: rows 0 to 2 meet rows 2 to 4 in row 2,
// but not rows 3 to 4. Both rows and columns must overlap.
bool doRangesMeet(const KxCellRange& a, const KxCellRange& b) {
  return a.topRow <= b.bottomRow && b.topRow <= a.bottomRow && a.leftColumn <= b.rightColumn &&
         b.leftColumn <= a.rightColumn;
}

bool isRangeWithin(const KxCellRange& inner, const KxCellRange& outer) {
  return inner.topRow >= outer.topRow && inner.bottomRow <= outer.bottomRow &&
         inner.leftColumn >= outer.leftColumn && inner.rightColumn <= outer.rightColumn;
}

KxCellRange rangeAround(const KxCellRange& one, const KxCellRange& other) {
  return {std::min(one.topRow, other.topRow), std::min(one.leftColumn, other.leftColumn),
          std::max(one.bottomRow, other.bottomRow), std::max(one.rightColumn, other.rightColumn)};
}

namespace {

// By rows from the top, so that each range is only compared with those beside it.
template <typename Item, typename RangeOf>
bool areApart(const KxArray<Item>& items, RangeOf rangeOf) {
  std::vector<KxCellRange> ranges;
  for (const Item& item : items) ranges.push_back(rangeOf(item));
  std::sort(ranges.begin(), ranges.end(),
            [](const KxCellRange& a, const KxCellRange& b) { return a.topRow < b.topRow; });
  // The inner loop may stop at the first range that starts below the bottom of this one, because
  // all later ones start at least as far down. This counts on topRow <= bottomRow, which the
  // callers check with isInside before they get here.
  for (std::size_t i = 0; i < ranges.size(); ++i)
    for (std::size_t k = i + 1; k < ranges.size() && ranges[k].topRow <= ranges[i].bottomRow; ++k)
      if (doRangesMeet(ranges[i], ranges[k])) return false;
  return true;
}

}  // namespace

bool TableSoundness::isInside(const KxCellRange& range) const {
  return range.topRow >= 0 && range.topRow <= range.bottomRow && range.bottomRow < rows_ &&
         range.leftColumn >= 0 && range.leftColumn <= range.rightColumn && range.rightColumn < columns_;
}

bool TableSoundness::lines(const KxArray<KxDbTableLine>& lines) const {
  double sum = 0;
  for (const KxDbTableLine& line : lines) {
    // Written as a negation so that NaN fails too, as well as zero and negative sizes.
    if (!(line.size > 0)) return false;
    sum += line.size;
  }
  // The sum is infinite if one size is, or if finite sizes overflow together. The row count is
  // widened before the product, which could overflow an int.
  return !lines.isEmpty() && std::isfinite(sum) &&
         static_cast<long long>(rows_) * columns_ <= KxDbTable::kMostCells;
}

bool TableSoundness::cells(const KxArray<KxDbTableCell>& cells) const {
  // Lies before every valid place, so that the first cell passes the order test.
  std::pair last(-1, -1);
  for (const KxDbTableCell& cell : cells) {
    const std::pair place(cell.row, cell.column);
    // Cells must come row by row and strictly ascending, which also rules out duplicates: (0, 3)
    // may be followed by (1, 0), but not by (0, 3) or (0, 2). Gaps are allowed, and so is an empty
    // list.
    if (place <= last || cell.row < 0 || cell.row >= rows_ || cell.column < 0 || cell.column >= columns_ ||
        cell.alignment < 0 || cell.alignment > 9)
      return false;
    last = place;
    for (const KxDbCellMargin& margin : cell.margins)
      if (!std::isfinite(margin.size)) return false;
    for (const KxDbCellContent& content : cell.contents)
      for (const double number : {content.textHeight, content.scale, content.rotation})
        if (!std::isfinite(number)) return false;
  }
  return true;
}

bool TableSoundness::merges(const KxArray<KxCellRange>& merges) const {
  return std::all_of(merges.begin(), merges.end(),
                     [&](const KxCellRange& range) { return isInside(range); }) &&
         areApart(merges, [](const KxCellRange& range) { return range; });
}

bool TableSoundness::links(const KxArray<KxDbTableLink>& links) const {
  return std::all_of(links.begin(), links.end(),
                     [&](const KxDbTableLink& link) { return isInside(link.range); }) &&
         areApart(links, [](const KxDbTableLink& link) { return link.range; });
}

bool TableSoundness::breaks(const KxArray<int>& breakRows, int topLabels, int bottomLabels) const {
  if (topLabels < 0 || bottomLabels < 0) return false;
  if (breakRows.isEmpty()) return topLabels == 0 && bottomLabels == 0;
  // A break row is the first row of the next fragment. With two top labels this starts at 1, so
  // the first break is at row 2 or later; without labels row 0 still stays in the first fragment.
  int last = std::max(topLabels, 1) - 1;
  for (const int row : breakRows) {
    if (row <= last) return false;
    last = row;
  }
  // With ten rows and two bottom labels the last break may be at row 8 at most, which leaves rows
  // 8 and 9 to the last fragment.
  return last <= rows_ - std::max(bottomLabels, 1);
}
