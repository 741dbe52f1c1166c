/*
 * Finds the tables of the current space that lie under or near a point on the screen. Each shown
 * table of the working drawing is tested fragment by fragment: the corners of a fragment go to the
 * screen, and the pixel distance from the point to their outline decides. The ids that pass are
 * put into drawing order.
 */
#include "kxcore/table_picking.h"

#include <algorithm>

#include "host/kxdb/drawing_order.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/table_grid.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxdb/viewed_through.h"
#include "host/view/pixel_distance.h"
#include "kxcore/coordinates.h"
#include "kxdb/database.h"
#include "kxdb/services.h"

namespace {

bool isNear(const KxDbTable& table, const KxGeMatrix3d& toScreen, const KxGePoint3d& at, double distance) {
  const TableFrame frame(table);
  const TableGrid& grid = table.grid();
  const KxGePoint3d middle = toScreen * at;
  return std::any_of(grid.fragments.begin(), grid.fragments.end(), [&](const TableGrid::Fragment& fragment) {
    const TableGrid::Band& last = fragment.bands.back();
    // The last row counts too, hence the + 1: a last band with rows 3 to 5 asks for rowsBetween(3,
    // 6).
    const double right = fragment.offset + grid.width(),
                 end = last.start + grid.rowsBetween(last.first, last.last + 1);
    std::vector<KxGeVector3d> corners;
    for (const KxGePoint3d& corner : {frame.at(fragment.offset, 0), frame.at(right, 0), frame.at(right, end),
                                      frame.at(fragment.offset, end)}) {
      // Measured from the picked point, which so becomes the origin; depth is dropped because only
      // the distance on the screen counts.
      const KxGeVector3d away = toScreen * corner - middle;
      corners.push_back({away.x, away.y, 0});
    }
    const PixelDistance away(corners, true);
    // A point inside the outline hits even when the distance is 0.
    return away.isInside || away.toEdge <= distance;
  });
}

}  // namespace

bool kstxQuickSelectTables(int, const KxArray<KxGePoint3d>& points, KxArray<KxDbObjectId>& tables,
                           double distance, int) {
  // Emptied before the early return, so that a failed call leaves no old ids behind.
  tables.removeAll();
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  if (!drawing || points.isEmpty()) return false;
  const KxGeMatrix3d toScreen = vrtfWorld2Screen(nullptr, nullptr);
  const ViewedThrough inWork(*drawing);
  for (const KxDbObjectId id : drawing->state().tables) {
    const KxDbObjectPointer<KxDbTable> table(id);
    if (table && table->ownerId() == drawing->currentSpaceId() && isShown(*table) &&
        isNear(*table, toScreen, points[0], distance))
      tables.append(id);
  }
  if (tables.length() > 1) tables = inDrawingOrder(tables);
  return !tables.isEmpty();
}
