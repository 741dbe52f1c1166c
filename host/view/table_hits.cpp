/*
 * Finds which part of a table a line of sight hits. kxdbHitTest asks the table first and turns to
 * the overlay of row numbers and column letters around it only when the table itself is missed.
 * OverlayHits then tests the point, moved into the table's plane, against the boxes for rows, for
 * columns and for the corners between them. A table may be split into fragments, so each hit also
 * names its fragment, worked out from the box's place in the overlay's lists.
 */
#include <algorithm>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/entities/table_grid.h"
#include "host/view/drawing_view.h"
#include "kxcore/table_picking.h"

namespace {

using CellCorners = std::array<KxGePoint3d, 4>;

// The boxes around a table, and a point in its plane.
class OverlayHits {
 public:
  // Corner 0 of a box leads to corner 1 along the rows and to corner 2 down the columns; corner 3
  // lies opposite. Both lists of indicators must hold at least one box, which gives the
  // directions.
  OverlayHits(const KxGiTableOverlay& overlay, const KxGePoint3d& point)
      : overlay_(overlay),
        point_(point),
        along_((overlay.columnIndicators.front().corners[1] - overlay.columnIndicators.front().corners[0])
                   .normal()),
        down_(
            (overlay.rowIndicators.front().corners[2] - overlay.rowIndicators.front().corners[0]).normal()) {}

  // The place of the box that holds the point; -1 when none does.
  int find(const std::vector<KxGiTableOverlay::Indicator>& boxes) const {
    const auto hit = std::ranges::find_if(
        boxes, [&](const KxGiTableOverlay::Indicator& box) { return isIn(box.corners[0], box.corners[3]); });
    return hit == boxes.end() ? -1 : static_cast<int>(hit - boxes.begin());
  }

  // The fragment whose corner, between its first number and its first letter, holds the point.
  int findCorner() const {
    std::size_t firstRow = 0;
    for (int fragment = 0; fragment < fragmentCount(); ++fragment) {
      // The boxes of all fragments follow each other in one list, so firstRow moves on by the rows
      // of each fragment passed.
      const CellCorners& number = overlay_.rowIndicators[firstRow].corners;
      const CellCorners& letter =
          overlay_.columnIndicators[static_cast<std::size_t>(fragment * columnCount())].corners;
      // No box is stored for the corner. It starts one letter's height above the first number and
      // ends at that number's corner 1. With the number's corner 0 at (0,0), a width of 3 and
      // letters 2 high, it spans (0,2) to (3,0).
      if (isIn(number[0] + (letter[0] - letter[2]), number[1])) return fragment;
      firstRow += static_cast<std::size_t>(overlay_.rowCounts[static_cast<std::size_t>(fragment)]);
    }
    return -1;
  }

  // Takes off the rows of each fragment passed. With 5 and 3 rows, place 6 becomes 1 in fragment
  // 1. The place must be less than the sum of all rows.
  int fragmentOfRow(int place) const {
    int fragment = 0;
    while (place >= overlay_.rowCounts[static_cast<std::size_t>(fragment)])
      place -= overlay_.rowCounts[static_cast<std::size_t>(fragment++)];
    return fragment;
  }
  int fragmentCount() const { return static_cast<int>(overlay_.rowCounts.size()); }
  // Every fragment repeats the letters, so 8 boxes in 2 fragments mean 4 columns. Needs at least
  // one fragment.
  int columnCount() const { return static_cast<int>(overlay_.columnIndicators.size()) / fragmentCount(); }

 private:
  bool isIn(const KxGePoint3d& first, const KxGePoint3d& last) const {
    const auto isBetween = [&](const KxGeVector3d& axis) {
      const double at = (point_ - first).dotProduct(axis);
      // Both edges count, so a point on the line between two boxes goes to the one listed first.
      return at >= 0 && at <= (last - first).dotProduct(axis);
    };
    return isBetween(along_) && isBetween(down_);
  }

  const KxGiTableOverlay& overlay_;
  const KxGePoint3d point_;
  const KxGeVector3d along_, down_;
};

int fragmentAt(const KxDbTable& table, const TableFrame& frame, const KxGePoint3d& point, double tolerance) {
  const double along = (point - frame.origin).dotProduct(frame.direction);
  const auto& fragments = table.grid().fragments;
  // Fragments are told apart only by their offset along the table's direction. Where the tolerance
  // makes two overlap, the first wins, and a point in none of them counts as fragment 0.
  const auto hit = std::ranges::find_if(fragments, [&](const TableGrid::Fragment& fragment) {
    return along >= fragment.offset - tolerance && along <= fragment.offset + table.width() + tolerance;
  });
  return hit == fragments.end() ? 0 : static_cast<int>(hit - fragments.begin());
}

}  // namespace

bool kxdbHitTest(const KxDbTable& table, const KxGePoint3d& point, const KxGeVector3d& viewDirection,
                 double xTolerance, double yTolerance, int& row, int& column, int& content,
                 KxDbTable::HitItem& item, int& fragment) {
  const TableFrame frame(table);
  const KxGeVector3d up = table.normal().normal();
  const double slant = viewDirection.dotProduct(up);
  // A line of sight that runs along the plane has no single point in it, and the next step would
  // divide by zero.
  if (slant == 0) return false;
  // Slides the point along the line of sight into the table's plane. The direction needn't have
  // length 1: 6 above the plane with a slant of 2, three times the direction is taken off, and 6 -
  // 3 * 2 = 0.
  const KxGePoint3d at = point - viewDirection * ((point - frame.origin).dotProduct(up) / slant);
  if (table.hitTest(point, viewDirection, xTolerance, yTolerance, row, column, content, item)) {
    fragment = fragmentAt(table, frame, at, xTolerance);
    return true;
  }
  const Document* document = Host::current().documents.current();
  const KxGiTableOverlay* overlay = document ? document->view.surface.overlayOf(table.objectId()) : nullptr;
  // OverlayHits divides by the number of fragments, so an overlay without any has to be turned
  // away here.
  if (!overlay || overlay->rowCounts.empty()) return false;
  const OverlayHits hits(*overlay, at);
  if (const int place = hits.find(overlay->rowIndicators); place >= 0) {
    item = KxDbTable::kHitRow;
    // Rows count on through all fragments, so the place is the row. The column and the content
    // aren't set for such a hit.
    row = place;
    fragment = hits.fragmentOfRow(place);
    return true;
  }
  if (const int place = hits.find(overlay->columnIndicators); place >= 0) {
    item = KxDbTable::kHitColumn;
    // Letters repeat in each fragment: with 4 columns, place 6 is column 2 of fragment 1.
    column = place % hits.columnCount();
    fragment = place / hits.columnCount();
    return true;
  }
  const int corner = hits.findCorner();
  if (corner < 0) return false;
  item = KxDbTable::kHitCorner;
  // The corner stands for its own fragment, so the row is the first that this fragment owns, not
  // row 0 of the table.
  row = table.grid().ownRows(corner).first;
  column = 0;
  fragment = corner;
  return true;
}
