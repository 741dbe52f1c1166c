#include "host/view/picking.h"

#include <algorithm>
#include <deque>
#include <limits>
#include <set>
#include <utility>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/reference_edit_task.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/curves/near_pieces.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxdb/viewed_through.h"
#include "host/kxdb/viewports_at.h"
#include "host/kxgi/replay.h"
#include "host/kxgi/table_reach.h"
#include "host/kxgs/camera_plane.h"
#include "host/view/drawing_view.h"
#include "host/view/pixel_distance.h"
#include "host/view/seen_space.h"
#include "kxcore/coordinates.h"
#include "kxdb/hatch.h"
#include "kxdb/polyline.h"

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

  // The entity that is drawn closest to the middle; of several the last one, which lies on top. On the edge
  // of a hatch its outline is meant.
  KxDbObjectId nearest(const std::vector<KxDbObjectId>& entities, const KxGeMatrix3d& toWorld) const {
    constexpr double kSamePixel = 0.5;
    struct {
      double away;
      KxDbObjectId id;
    } hatch{reach_, {}}, other{reach_, {}};
    for (const KxDbObjectId id : entities) {
      if (passedOver_.contains(id)) continue;
      auto& found = liveObject<KxDbHatch>(id) ? hatch : other;
      const double away = distanceTo(id, toWorld);
      if (away <= found.away) found = {away, id};
    }
    const bool isHatch = other.id.isNull() || (!hatch.id.isNull() && hatch.away < other.away - kSamePixel);
    return isHatch ? hatch.id : other.id;
  }

  void passOver(KxDbObjectId id) { passedOver_.insert(id); }

  // Whether entities that lie in some coordinates may be drawn there.
  BoxTest reaching(const KxGeMatrix3d& toWorld) const {
    if (view_.isPerspective()) return {};
    return [this, toPixels = BoxTransform(toDevice_ * toWorld)](const EntityBox& own) {
      const Box pixels = toPixels(own);
      const double around = reach_ + 1;
      return at_.x >= pixels.least.x - around && at_.x <= pixels.most.x + around &&
             at_.y >= pixels.least.y - around && at_.y <= pixels.most.y + around;
    };
  }

 private:
  static constexpr double kFar = std::numeric_limits<double>::infinity();

  double distanceTo(KxDbObjectId id, const KxGeMatrix3d& toWorld) const {
    if (const auto* reference = plainReference(id)) return distanceTo(*reference, toWorld);
    const KxDbObjectPointer<KxDbEntity> entity(id);
    if (!entity) return kFar;
    const BoxTest matters = reaching(toWorld);
    if (matters && entity->isA() == KxDbPolyline::desc())
      return distanceTo(static_cast<const KxDbPolyline&>(*entity), matters, toWorld);
    Picture picture(view_);
    const KxGiModelTransform placed(picture.geometry(), toWorld);
    const auto* table = liveObject<KxDbTable>(id);
    const TableReach* rows = table ? EntityBoxes::of(*table->database()).rowsOf(*table) : nullptr;
    if (rows && matters) {
      TableRows near(static_cast<KxDbTable&>(*entity), rows->rowsWithin(*table, matters));
      picture.draw(near);
    } else {
      picture.draw(*entity);
    }
    double least = kFar;
    for (const Element& element : picture.elements()) least = std::min(least, distanceTo(element));
    return least;
  }

  double distanceTo(const KxDbPolyline& polyline, const BoxTest& matters, const KxGeMatrix3d& toWorld) const {
    const auto isNear = [&](const Box& own) { return matters(EntityBox{own}); };
    double least = kFar;
    for (const NearPiece& near : piecesNear(polyline, isNear, ArcPlace::Arc)) {
      std::vector<KxGePoint3d> points = drawnPoints(near.piece);
      for (KxGePoint3d& point : points) point = toWorld * point;
      least = std::min(least,
                       distanceTo(Element{.color = {}, .shape = Element::Line, .points = std::move(points)}));
    }
    return least;
  }

  double distanceTo(const KxDbBlockReference& reference, const KxGeMatrix3d& toWorld) const {
    double least = kFar;
    const KxGeMatrix3d inside = toWorld * reference.blockTransform();
    const ShownBlock block(reference, reaching(inside));
    for (const KxDbObjectId text : block.texts()) least = std::min(least, distanceTo(text, toWorld));
    for (const KxDbObjectId id : block.entities())
      if (!EntityBoxes::of(id).dependsOnView) least = std::min(least, distanceTo(id, inside));
    return least;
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
  std::set<KxDbObjectId> passedOver_;
};

// From some entities into the blocks that they show.
std::vector<KxDbObjectId> pathAt(const PickBox& box, std::vector<KxDbObjectId> entities,
                                 KxGeMatrix3d toWorld) {
  std::vector<KxDbObjectId> path;
  std::deque<ShownBlock> inside;
  for (;;) {
    const KxDbObjectId id = box.nearest(entities, toWorld);
    if (id.isNull()) return path;
    path.insert(path.begin(), id);
    const KxDbObjectPointer<KxDbBlockReference> reference(id);
    if (!reference) return path;
    const KxGeMatrix3d toReference = std::exchange(toWorld, toWorld * reference->blockTransform());
    const ShownBlock& block = inside.emplace_back(*reference, box.reaching(toWorld));
    if (const KxDbObjectId text = box.nearest(block.texts(), toReference); !text.isNull()) {
      path.insert(path.begin(), text);
      return path;
    }
    entities = block.entities();
  }
}

std::vector<KxDbObjectId> fittingPathAt(PickBox& box, const std::vector<KxDbObjectId>& entities,
                                        const KxGeMatrix3d& toWorld, const PathTest& fits) {
  for (;;) {
    std::vector<KxDbObjectId> path = pathAt(box, entities, toWorld);
    if (path.empty() || !fits || fits(path)) return path;
    box.passOver(path.front());
  }
}

const KxGsView* viewOf(const KxDbDatabase& database) {
  Document* document = Host::current().documents.find(&database);
  return document ? &document->view.surface.views.current() : nullptr;
}

// Among what can be chosen there.
template <typename Search>
std::invoke_result_t<Search, PickBox&, const std::vector<KxDbObjectId>&> searchAt(
    const KxDbDatabase& database, const KxGePoint3d& point, Search search) {
  const ViewedThrough inWork(database);
  const KxGsView* view = viewOf(database);
  if (!view || !isBeforeCamera(view->worldToDeviceMatrix(), kxdbUcs2Wcs(point)) ||
      !isSeenInWork(database, kxdbUcs2Wcs(point)))
    return {};
  PickBox box(*view, kxdbUcs2Wcs(point));
  const auto* space = liveObject<KxDbBlockTableRecord>(database.currentSpaceId());
  std::vector<KxDbObjectId> entities = shownEntities(*space, box.reaching({}));
  std::erase_if(entities, [](KxDbObjectId id) { return !canBeChosen(*liveObject<KxDbEntity>(id)); });
  return search(box, entities);
}

}  // namespace

KxDbObjectId entityAt(const KxDbDatabase& database, const KxGePoint3d& point, const EntityTest& wanted) {
  return searchAt(database, point, [&](PickBox& box, const std::vector<KxDbObjectId>& entities) {
    const KxDbObjectId topmost = box.nearest(entities, {});
    KxDbObjectId id = topmost;
    while (wanted && !id.isNull() && !wanted(*liveObject<KxDbEntity>(id))) {
      box.passOver(id);
      id = box.nearest(entities, {});
    }
    return id.isNull() ? topmost : id;
  });
}

static KxDbObjectId tableAround(const KxDbDatabase& database, const KxGePoint3d& point,
                                const EntityTest& wanted) {
  return searchAt(database, point, [&](PickBox&, const std::vector<KxDbObjectId>& entities) {
    const KxGsView& view = *viewOf(database);
    const KxGeVector3d along = view.target() - view.position();
    const auto holdsPoint = [&](KxDbObjectId id) {
      const auto* table = liveObject<KxDbTable>(id);
      int row, column, content;
      KxDbTable::HitItem item;
      return table && (!wanted || wanted(*table)) &&
             table->hitTest(kxdbUcs2Wcs(point), along, 0, 0, row, column, content, item);
    };
    const auto topmost = std::find_if(entities.rbegin(), entities.rend(), holdsPoint);
    return topmost == entities.rend() ? KxDbObjectId() : *topmost;
  });
}

KxDbObjectId entityOrTableAt(const KxDbDatabase& database, const KxGePoint3d& point,
                             const EntityTest& wanted) {
  const KxDbObjectId id = entityAt(database, point, wanted);
  if (!id.isNull() && (!wanted || wanted(*liveObject<KxDbEntity>(id)))) return id;
  const KxDbObjectId table = tableAround(database, point, wanted);
  return table.isNull() ? id : table;
}

std::vector<KxDbObjectId> entityPathAt(const KxDbDatabase& database, const KxGePoint3d& point,
                                       const PathTest& fits) {
  return searchAt(database, point, [&](PickBox& box, const std::vector<KxDbObjectId>& entities) {
    return fittingPathAt(box, entities, {}, fits);
  });
}

std::vector<KxDbObjectId> modelPathAt(const KxDbDatabase& database, const KxGePoint3d& point,
                                      const PathTest& fits) {
  const KxGsView* view = viewOf(database);
  if (!view || database.currentSpaceId() != database.paperSpaceId()) return {};
  const KxGePoint3d onPaper = kxdbUcs2Wcs(point);
  PickBox box(*view, onPaper);
  const KxDbObjectPointer<KxDbBlockTableRecord> model(database.modelSpaceId());
  for (const auto& [viewport, toPaper] : viewportsAt(database, onPaper)) {
    const ViewedThrough through(viewport);
    const auto fitsHere = [&, id = viewport](std::vector<KxDbObjectId> path) {
      path.push_back(id);
      return !fits || fits(path);
    };
    std::vector<KxDbObjectId> path =
        fittingPathAt(box, shownEntities(*model, box.reaching(toPaper)), toPaper, fitsHere);
    if (path.empty()) continue;
    path.push_back(viewport);
    return path;
  }
  return {};
}
