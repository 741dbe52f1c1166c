/*
 * Finds points to orbit around, from the extents of given objects or of the current space. It also
 * selects what lies inside a view, by a window between the viewport's corners.
 */
#include "view/orbit_centre.h"

#include "access/owned.h"
#include "access/selected_objects.h"
#include "kxcore/coordinates.h"
#include "kxcore/zoom.h"
#include "kxdb/database.h"
#include "view/extents.h"

namespace {

KxGePoint3d middle(const Extents& box) { return box.least + (box.most - box.least) * 0.5; }

}  // namespace

KxArray<KxDbObjectId> objectsInView(const KxGsView& view) {
  KxGsPixelRect place;
  view.getViewport(place);
  // Pixels go back through the inverse matrix to world coordinates and then to the UCS, in which
  // kxedSSGet takes its points.
  const KxGeMatrix3d toWorld = view.worldToDeviceMatrix().inverse();
  const auto corner = [&](const POINT& pixel) {
    return kxdbWcs2Ucs(toWorld * KxGePoint3d{static_cast<double>(pixel.x), static_cast<double>(pixel.y), 0});
  };
  const KxGePoint3d first = corner(place.lowerLeft), second = corner(place.upperRight);
  SelectionSet inside;
  if (kxedSSGet(L"_W", &first, &second, nullptr, inside.name) != RTNORM) return KxArray<KxDbObjectId>();
  return objectsOf(inside.name);
}

std::optional<KxGePoint3d> middleOf(const KxArray<KxDbObjectId>& objects) {
  const Extents box = extentsOf(objects);
  return box.isEmpty() ? std::nullopt : std::optional(middle(box));
}

KxGePoint3d drawingExtentsCentre(KxDbDatabase* database) {
  if (!database) return {};
  IKstxDrawingSurface* surface = kxedGetCurDrawingSurface();
  // The database's extents are brought up to date before they are read below.
  kxedUpdateExtents(database, surface ? surface->gsView() : nullptr);
  const bool isModel = database->currentSpaceId() == database->modelSpaceId();
  Extents box;
  // Adding both corners as points puts them in order, even if the stored minimum lies above the
  // maximum.
  box.add(isModel ? database->extmin() : database->pextmin());
  box.add(isModel ? database->extmax() : database->pextmax());
  return middle(box);
}
