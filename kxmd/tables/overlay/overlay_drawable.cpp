/*
 * Fills the overlay with label boxes and with the frames around linked cells. A reset must come
 * first, as it empties the lists and fetches the label colour that later boxes take. Each linked
 * range is cut to the rows of a fragment, and each piece found there gets an outline and heavier
 * corners, made of bands whose four points go into the rows of a grid.
 */
#include "tables/overlay/overlay_drawable.h"

#include <algorithm>

#include "kxdb/open.h"
#include "tables/links/data_links.h"
#include "tables/overlay/indicator_color.h"

bool setGridPoint(int row, int column, const KxGePoint3d& point, PointGrid& grid) {
  if (row < 0 || column < 0) return false;
  const auto r = static_cast<std::size_t>(row), c = static_cast<std::size_t>(column);
  if (grid.size() <= r) grid.resize(r + 1);
  if (grid[r].size() <= c) grid[r].resize(c + 1);
  grid[r][c] = point;
  return true;
}

void CTableCellDrawable::reset() {
  rowIndicators.clear();
  columnIndicators.clear();
  linkMarks.clear();
  rowCounts.clear();
  // Read once for each reset, so the boxes added until the next one agree.
  labelColor_ = getTableIndicatorColor();
}

void CTableCellDrawable::addIndicator(const std::array<KxGePoint3d, 4>& corners, const KxString& label,
                                      bool isRow) {
  (isRow ? rowIndicators : columnIndicators).push_back({label, labelColor_, baseColor, corners});
}

std::array<KxGePoint3d, 4> segmentBand(const KxGeVector3d& normal, const KxGePoint3d& start,
                                       const KxGePoint3d& end, double width) {
  // From (0,0) to (10,0) with width 2 and the normal along z, this gives (-1,1), (11,1), (-1,-1)
  // and (11,-1).
  const KxGeVector3d along = (end - start).normal() * (width / 2);
  const KxGeVector3d left = normal.crossProduct((end - start).normal()) * (width / 2);
  return {start - along + left, end + along + left, start - along - left, end + along - left};
}

int firstTextContentIndex(KxDbObjectId tableId, int row, int column) {
  const KxDbObjectPointer<KxDbTable> table(tableId);
  const int count = table ? table->numContents(row, column) : 0;
  int index = 0;
  while (index < count && table->contentType(row, column, index) == KxDb::kCellContentBlock) ++index;
  return index;
}

namespace {

// The marks of one rectangle of linked cells.
class LinkMarkBuilder {
 public:
  LinkMarkBuilder(const KxDbTable& table, const TableAxes& axes)
      : normal_(axes.normal), along_(axes.direction), down_(axes.advance * (axes.rowsRunDown ? 1 : -1)) {
    constexpr double kPart = 100;
    // A hundredth of the table's shorter side, but no more than metricLength(1), so frames stay
    // thin on large tables.
    band_ = std::min({table.width() / kPart, table.height() / kPart, metricLength(1)});
  }

  // From its upper left corner.
  CTableCellDrawable::LinkMark build(const KxGePoint3d& corner, double width, double height) const {
    const auto at = [&](double x, double y) { return corner + along_ * x + down_ * y; };
    const double s = band_;
    CTableCellDrawable::LinkMark mark;
    // Bands overshoot their ends by half their width, so the side that starts at s begins at s /
    // 2, just where the top band stops, and the two don't overlap.
    addBands(mark.outline, 0, {at(0, 0), at(width, 0), at(0, s), at(0, height - s)}, s, width, height);
    addBands(mark.corners, 0, {at(0, 0), at(3 * s, 0), at(0, 2 * s), at(0, 3 * s)}, 2 * s, width, height);
    // Rows 4 to 7 complete the corners: each corner then has one band across and one down, both
    // reaching 4 * s from the corner point.
    addBands(mark.corners, 4,
             {at(width - 3 * s, 0), at(width, 0), at(0, height - 3 * s), at(0, height - 2 * s)}, 2 * s, width,
             height);
    return mark;
  }

 private:
  // A band across and one down, each also on the opposite side.
  void addBands(PointGrid& grid, int row, const std::array<KxGePoint3d, 4>& ends, double bandWidth,
                double width, double height) const {
    const auto across = segmentBand(normal_, ends[0], ends[1], bandWidth),
               downward = segmentBand(normal_, ends[2], ends[3], bandWidth);
    for (int i = 0; i < 4; ++i) {
      const auto point = static_cast<std::size_t>(i);
      setGridPoint(row, i, across[point], grid);
      setGridPoint(row + 1, i, downward[point] + along_ * width, grid);
      setGridPoint(row + 2, i, across[point] + down_ * height, grid);
      setGridPoint(row + 3, i, downward[point], grid);
    }
  }

  const KxGeVector3d normal_, along_, down_;
  double band_;
};

}  // namespace

void computeDataLinkMarks(const KxDbTable& table, CTableCellDrawable& drawable) {
  TableLinkRanges links;
  collectTableLinkRanges(table, links);
  const TableBreaks breaks(table);
  const TableAxes axes(table);
  const LinkMarkBuilder builder(table, axes);
  for (const auto& [link, ranges] : links)
    for (const TableCellRange& range : ranges)
      for (const KxArray<int>& own : breaks.fragments) {
        // Linked rows 2 to 9 over fragments with rows 0 to 5 and 6 to 12 give two frames, 2 to 5
        // and 6 to 9; a fragment outside the range has top > bottom.
        const int top = std::max(range.topRow, own[0]), bottom = std::min(range.bottomRow, own.last());
        const auto origin = top > bottom ? std::nullopt : originOfCell(table, axes, top, range.leftColumn);
        if (!origin) continue;
        const double height = rowHeights(table, top, bottom);
        // When rows run upwards the origin is on the lower edge, so the height is added to reach
        // the upper left corner that build expects.
        const KxGePoint3d corner = *origin + axes.advance * (axes.rowsRunDown ? 0 : height);
        drawable.linkMarks.push_back(
            builder.build(corner, columnWidths(table, range.leftColumn, range.rightColumn), height));
      }
}
