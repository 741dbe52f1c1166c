#include "host/view/picking.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/reference_edit_task.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxdb/viewed_through.h"
#include "host/kxdb/viewports_at.h"
#include "host/kxgi/replay.h"
#include "host/view/drawing_view.h"
#include "host/view/pixel_distance.h"
#include "host/view/seen_space.h"
#include "kxcore/coordinates.h"

namespace {

using Element = Picture::Element;

// The pixels around a point that the user meant.
class PickBox {
 public:
  PickBox(const KxGsView& view, const KxGePoint3d& point)
      : view_(view),
        reach_(Host::current().variables.integer(L"PICKBOX")),
        toDevice_(view.worldToDeviceMatrix()),
        at_(pixel(point)) {}

  // The entity that is drawn closest to the middle; of several the last one, which lies on top.
  KxDbObjectId nearest(const std::vector<KxDbObjectId>& entities, const KxGeMatrix3d& toWorld) const {
    double least = reach_;
    KxDbObjectId found;
    Picture picture(view_);
    const KxGiModelTransform placed(picture.geometry(), toWorld);
    const BoxTransform toPixels(toDevice_ * toWorld);
    for (const KxDbObjectId id : entities) {
      const KxDbObjectPointer<KxDbEntity> entity(mayReach(id, toPixels) ? id : KxDbObjectId());
      if (!entity) continue;
      picture.clear();
      picture.draw(*entity);
      for (const Element& element : picture.elements()) {
        const double away = distanceTo(element);
        if (!(away <= least)) continue;
        least = away;
        found = id;
      }
    }
    return found;
  }

 private:
  bool mayReach(KxDbObjectId id, const BoxTransform& toPixels) const {
    const Box* own = view_.isPerspective() ? nullptr : id.database()->state().extents.entities.find(id);
    if (!own) return true;
    const Box pixels = toPixels(*own);
    const double around = reach_ + 1;
    return at_.x >= pixels.least.x - around && at_.x <= pixels.most.x + around &&
           at_.y >= pixels.least.y - around && at_.y <= pixels.most.y + around;
  }

  KxGeVector3d pixel(const KxGePoint3d& point) const {
    const KxGePoint3d device = toDevice_ * point;
    return {device.x, device.y, 0};
  }

  double distanceTo(const Element& element) const {
    std::vector<KxGeVector3d> points;
    for (const KxGePoint3d& point : element.points) points.push_back(pixel(point) - at_);
    const PixelDistance away(points, element.shape != Element::Line);
    if (!away.isInside) return away.toEdge;
    // What is drawn over an area can be picked there too.
    if (element.shape == Element::Area) return std::min(away.toEdge, reach_);
    return element.shape == Element::Character ? 0 : away.toEdge;
  }

  const KxGsView& view_;
  const double reach_;
  const KxGeMatrix3d toDevice_;
  const KxGeVector3d at_;
};

// From some entities into the blocks that they show.
std::vector<KxDbObjectId> pathAt(const KxDbDatabase& database, const KxGePoint3d& point,
                                 std::vector<KxDbObjectId> entities, KxGeMatrix3d toWorld) {
  std::vector<KxDbObjectId> path;
  Document* document = Host::current().documents.find(&database);
  if (!document) return path;
  const PickBox box(document->view.surface.views.current(), point);
  std::deque<ShownBlock> inside;
  for (;;) {
    const KxDbObjectId id = box.nearest(entities, toWorld);
    if (id.isNull()) return path;
    path.insert(path.begin(), id);
    const KxDbObjectPointer<KxDbBlockReference> reference(id);
    if (!reference) return path;
    const KxArray<KxDbObjectId> texts = reference->attributeIds();
    if (const KxDbObjectId text = box.nearest({texts.begin(), texts.end()}, toWorld); !text.isNull()) {
      path.insert(path.begin(), text);
      return path;
    }
    toWorld = toWorld * reference->blockTransform();
    entities = inside.emplace_back(*reference).entities();
  }
}

}  // namespace

std::vector<KxDbObjectId> entityPathAt(const KxDbDatabase& database, const KxGePoint3d& point) {
  const ViewedThrough inWork(database);
  if (!isSeenInWork(database, kxdbUcs2Wcs(point))) return {};
  std::vector<KxDbObjectId> entities = shownEntities(database);
  std::erase_if(entities, [](KxDbObjectId id) { return !canBeChosen(*liveObject<KxDbEntity>(id)); });
  return pathAt(database, kxdbUcs2Wcs(point), std::move(entities), {});
}

std::vector<KxDbObjectId> modelPathAt(const KxDbDatabase& database, const KxGePoint3d& point) {
  if (database.currentSpaceId() != database.paperSpaceId()) return {};
  const KxGePoint3d onPaper = kxdbUcs2Wcs(point);
  const KxDbObjectPointer<KxDbBlockTableRecord> model(database.modelSpaceId());
  for (const auto& [viewport, toPaper] : viewportsAt(database, onPaper)) {
    const ViewedThrough through(viewport);
    std::vector<KxDbObjectId> path = pathAt(database, onPaper, shownEntities(*model), toPaper);
    if (path.empty()) continue;
    path.push_back(viewport);
    return path;
  }
  return {};
}
