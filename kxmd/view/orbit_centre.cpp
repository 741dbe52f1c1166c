#include "view/orbit_centre.h"

#include <algorithm>

#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/selection_sets.h"
#include "kxcore/zoom.h"
#include "kxdb/database.h"
#include "kxdb/entity.h"
#include "kxdb/entity_name.h"
#include "kxgi/extents.h"

namespace {

struct Box {
  KxGePoint3d least = kKxDbNoExtmin;
  KxGePoint3d most = kKxDbNoExtmax;

  bool isEmpty() const { return most.x < least.x || most.y < least.y || most.z < least.z; }
  KxGePoint3d middle() const { return least + (most - least) * 0.5; }
};

void extendExtents(Box& box, const KxGePoint3d& p) {
  if (box.isEmpty()) box = {p, p};
  box.least = {std::min(box.least.x, p.x), std::min(box.least.y, p.y), std::min(box.least.z, p.z)};
  box.most = {std::max(box.most.x, p.x), std::max(box.most.y, p.y), std::max(box.most.z, p.z)};
}

}  // namespace

KxArray<KxDbObjectId> objectsInView(const KxGsView& view) {
  KxGsPixelRect place;
  view.getViewport(place);
  const KxGeMatrix3d toWorld = view.worldToDeviceMatrix().inverse();
  const auto corner = [&](const POINT& pixel) {
    return kxdbWcs2Ucs(toWorld * KxGePoint3d{static_cast<double>(pixel.x), static_cast<double>(pixel.y), 0});
  };
  const KxGePoint3d first = corner(place.lowerLeft), second = corner(place.upperRight);
  KxArray<KxDbObjectId> objects;
  KxGdsName set, name;
  if (kxedSSGet(L"_W", &first, &second, nullptr, set) != RTNORM) return objects;
  int length = 0;
  kxedSSLength(set, length);
  for (int i = 0; i < length; ++i) {
    KxDbObjectId id;
    if (kxedSSName(set, i, name) == RTNORM && kxdbGetObjectId(id, name) == Kstx::eOk) objects.append(id);
  }
  kxedSSFree(set);
  return objects;
}

std::optional<KxGePoint3d> middleOf(const KxArray<KxDbObjectId>& objects) {
  Box box;
  for (const KxDbObjectId& id : objects) {
    const KxDbObjectPointer<KxDbEntity> entity(id);
    KxGePoint3d least, most;
    if (!entity || !kxgiGetDrawableExtents(*entity, least, most)) continue;
    extendExtents(box, least);
    extendExtents(box, most);
  }
  return box.isEmpty() ? std::nullopt : std::optional(box.middle());
}

KxGePoint3d drawingExtentsCentre(KxDbDatabase* database) {
  if (!database) return {};
  IKstxDrawingSurface* surface = kxedGetCurDrawingSurface();
  kxedUpdateExtents(database, surface ? surface->gsView() : nullptr);
  const bool isModel = database->currentSpaceId() == database->modelSpaceId();
  Box box;
  extendExtents(box, isModel ? database->extmin() : database->pextmin());
  extendExtents(box, isModel ? database->extmax() : database->pextmax());
  return box.middle();
}
