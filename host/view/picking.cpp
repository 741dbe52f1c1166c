/*
 * Finds the entity, or the path down into nested blocks, that the user means by a point in his
 * coordinates. Searches in the current space share one preparation, which turns away points that
 * can't be seen, gathers the entities near the point that can be chosen and passes them on with a
 * pick box. What doesn't fit is passed over in that box and the search runs again, until something
 * fits or nothing is left. A search through viewports descends in the same way, but from the paper
 * into model space.
 */
#include "host/view/picking.h"

#include <algorithm>
#include <deque>
#include <utility>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/input_state.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/reference_edit_task.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxdb/user_axes.h"
#include "host/kxdb/viewed_through.h"
#include "host/kxdb/viewports_at.h"
#include "host/kxgi/replay.h"
#include "host/kxgs/camera_plane.h"
#include "host/view/drawing_view.h"
#include "host/view/pick_box.h"
#include "host/view/seen_space.h"
#include "kxcore/coordinates.h"
#include "kxdb/table.h"

namespace {

// From some entities into the blocks that they show.
std::vector<KxDbObjectId> pathAt(const PickBox& box, const std::vector<KxDbObjectId>& entities,
                                 KxGeMatrix3d toWorld) {
  std::vector<KxDbObjectId> path;
  // Keeps the blocks shown until the path is complete, since what was found in one is opened in
  // the next round. A deque doesn't move them as it grows.
  std::deque<ShownBlock> inside;
  for (Found found = box.nearest(entities, toWorld); found.what != Found::Nothing;) {
    path.insert(path.begin(), found.id);
    const KxDbObjectPointer<KxDbBlockReference> reference(found.id);
    if (!reference) break;
    // The texts of a reference lie where the reference itself lies, its entities one transform
    // deeper. With A for the outer and B for the nested reference, the nested texts are measured
    // with A and the entities with A * B.
    const KxGeMatrix3d toReference = std::exchange(toWorld, toWorld * reference->blockTransform());
    const ShownBlock& block = inside.emplace_back(*reference, box.reaching(toWorld));
    const Found text = box.nearest(block.texts(), toReference);
    found = box.nearest(block.entities(), toWorld);
    // When neither is found the loop ends, and the path starts with the reference itself.
    if (text.goesBefore(found)) found = text;
  }
  return path;
}

std::vector<KxDbObjectId> fittingPathAt(PickBox& box, const std::vector<KxDbObjectId>& entities,
                                        const KxGeMatrix3d& toWorld, const PathTest& fits) {
  for (;;) {
    std::vector<KxDbObjectId> path = pathAt(box, entities, toWorld);
    if (path.empty() || !fits || fits(path)) return path;
    // The innermost entity is passed over, not the whole path, so the next round may find another
    // one in the same block. Each round takes one more away, which ends the loop.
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
    const KxDbDatabase& database, const KxGePoint3d& point, Aim aim, Search search) {
  const ViewedThrough inWork(database);
  // Null when the drawing has no document. The empty result then is a null id or an empty path,
  // depending on the search.
  const KxGsView* view = viewOf(database);
  if (!view || !isBeforeCamera(view->worldToDeviceMatrix(), kxdbUcs2Wcs(point)) ||
      !isSeenInWork(database, kxdbUcs2Wcs(point)))
    return {};
  PickBox box(*view, kxdbUcs2Wcs(point), aim);
  const auto* space = liveObject<KxDbBlockTableRecord>(database.currentSpaceId());
  std::vector<KxDbObjectId> entities = shownEntities(*space, box.reaching({}));
  // Applies to entities of the space itself; what lies inside blocks isn't tested here.
  std::erase_if(entities, [](KxDbObjectId id) { return !canBeChosen(*liveObject<KxDbEntity>(id)); });
  return search(box, entities);
}

}  // namespace

Aim lastAim(const KxDbDatabase& database, const KxGePoint3d& point) {
  // Reads the last input, so it must be called before the user is asked for anything else.
  const std::wstring& given = Host::current().prompts.lastInput;
  const KxGsView* view = viewOf(database);
  if (given == kPickedPoint || !view) return Aim::View;
  // Behind "@" it may be that of the point before.
  const bool hasHeight = std::count(given.begin(), given.end(), L',') == 2 ||
                         (given.starts_with(L'@') && point.z != elevationInWork(database));
  constexpr double kStraight = 1e-6;
  const KxGeVector3d sight = (view->target() - view->position()).normal();
  const bool looksStraight = sight.crossProduct(kxdbUcs2Wcs(KxGeVector3d::kZAxis)).length() <= kStraight;
  // Looking straight down, "5,3" means what is seen there, but "5,3,0" names a height and means
  // the place in space. In a tilted view "5,3" means space too. Looking from below counts as
  // straight as well.
  return looksStraight && !hasHeight ? Aim::View : Aim::Space;
}

KxDbObjectId entityAt(const KxDbDatabase& database, const KxGePoint3d& point, const EntityTest& wanted,
                      Aim aim) {
  return searchAt(database, point, aim, [&](PickBox& box, const std::vector<KxDbObjectId>& entities) {
    // Remains the answer when nothing wanted is found, so a caller that needs a wanted one has to
    // test the result again.
    const KxDbObjectId topmost = box.nearest(entities, {}).id;
    KxDbObjectId id = topmost;
    while (wanted && !id.isNull() && !wanted(*liveObject<KxDbEntity>(id))) {
      box.passOver(id);
      id = box.nearest(entities, {}).id;
    }
    return id.isNull() ? topmost : id;
  });
}

static KxDbObjectId tableAround(const KxDbDatabase& database, const KxGePoint3d& point,
                                const EntityTest& wanted) {
  return searchAt(database, point, Aim::View, [&](PickBox&, const std::vector<KxDbObjectId>& entities) {
    // Can't be null here, for the search isn't run without a view.
    const KxGsView& view = *viewOf(database);
    const KxGeVector3d along = view.target() - view.position();
    const auto holdsPoint = [&](KxDbObjectId id) {
      const auto* table = liveObject<KxDbTable>(id);
      int row, column, content;
      KxDbTable::HitItem item;
      return table && (!wanted || wanted(*table)) &&
             table->hitTest(kxdbUcs2Wcs(point), along, 0, 0, row, column, content, item);
    };
    // From the back, because the last entity lies on top.
    const auto topmost = std::find_if(entities.rbegin(), entities.rend(), holdsPoint);
    return topmost == entities.rend() ? KxDbObjectId() : *topmost;
  });
}

KxDbObjectId entityOrTableAt(const KxDbDatabase& database, const KxGePoint3d& point, const EntityTest& wanted,
                             Aim aim) {
  const KxDbObjectId id = entityAt(database, point, wanted, aim);
  // Something drawn that is wanted goes before a table. Failing both, the unwanted entity is still
  // returned, or null.
  if (!id.isNull() && (!wanted || wanted(*liveObject<KxDbEntity>(id)))) return id;
  const KxDbObjectId table = tableAround(database, point, wanted);
  return table.isNull() ? id : table;
}

std::vector<KxDbObjectId> entityPathAt(const KxDbDatabase& database, const KxGePoint3d& point,
                                       const PathTest& fits, Aim aim) {
  return searchAt(database, point, aim, [&](PickBox& box, const std::vector<KxDbObjectId>& entities) {
    return fittingPathAt(box, entities, {}, fits);
  });
}

std::vector<KxDbObjectId> modelPathAt(const KxDbDatabase& database, const KxGePoint3d& point,
                                      const PathTest& fits) {
  const KxGsView* view = viewOf(database);
  if (!view || database.currentSpaceId() != database.paperSpaceId()) return {};
  const KxGePoint3d onPaper = kxdbUcs2Wcs(point);
  PickBox box(*view, onPaper, Aim::View);
  const KxDbObjectPointer<KxDbBlockTableRecord> model(database.modelSpaceId());
  for (const auto& [viewport, toPaper] : viewportsAt(database, onPaper)) {
    const ViewedThrough through(viewport);
    // Gets a copy of the path, so the viewport can be added for the test as the caller will see
    // it. The path that is returned gets it separately below.
    const auto fitsHere = [&, id = viewport](std::vector<KxDbObjectId> path) {
      path.push_back(id);
      return !fits || fits(path);
    };
    // The box stays in paper coordinates and toPaper brings the model there, so the reach is the
    // same whatever the scale of the viewport.
    std::vector<KxDbObjectId> path =
        fittingPathAt(box, shownEntities(*model, box.reaching(toPaper)), toPaper, fitsHere);
    // Nothing that fits here leaves the point to the next viewport; the first with a path wins.
    if (path.empty()) continue;
    path.push_back(viewport);
    return path;
  }
  return {};
}
