#include <algorithm>

#include "host/commands/moving_commands.h"
#include "host/commands/point_input.h"
#include "host/kxcore/reference_edit_task.h"
#include "host/kxcore/stoppable_work.h"
#include "host/kxcore/working_drawing.h"
#include "host/kxdb/dimensions/stretching.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxgi/picture.h"
#include "host/kxgi/replay.h"
#include "kxcore/print.h"
#include "kxdb/dimension.h"

namespace {

KxGeMatrix3d worldToUser() {
  KxGeMatrix3d toWorld;
  kxdbUcsMatrix(toWorld, workingDrawing());
  return toWorld.inverse();
}

struct CrossingWindow {
  KxGePoint3d corner, opposite;
  KxGeMatrix3d toUser = {};

  bool contains(const KxGePoint3d& world) const {
    const KxGePoint3d at = toUser * world;
    constexpr double kOnBorder = 1e-8;  // which counts, in turned coordinate systems too
    const auto isBetween = [](double value, double one, double other) {
      return value >= std::min(one, other) - kOnBorder && value <= std::max(one, other) + kOnBorder;
    };
    return isBetween(at.x, corner.x, opposite.x) && isBetween(at.y, corner.y, opposite.y);
  }

  // All that the entity shows.
  bool containsAllOf(KxDbEntity& entity) const {
    Picture picture{KxGsView()};
    picture.draw(entity);
    if (picture.elements().empty() || picture.dependsOnView()) return false;
    const auto isInside = [&](const KxGePoint3d& point) { return contains(point); };
    return std::all_of(picture.elements().begin(), picture.elements().end(),
                       [&](const Picture::Element& element) {
                         return std::all_of(element.points.begin(), element.points.end(), isInside);
                       });
  }
};

struct Caught {
  KxDbObjectId id;
  bool isPlacedLast;  // after what it may follow
  CaughtPoints points = {};
  bool isWhole = false;  // of what has no points to stretch
};

std::vector<Caught> caughtBy(const CrossingWindow& window) {
  std::vector<Caught> all;
  for (const KxDbObjectId& id : shownEntities(*workingDrawing())) {
    letUserStop();
    auto* entity = liveObject<KxDbEntity>(id);
    if (!canBeChosen(*entity)) continue;
    Caught caught{.id = id, .isPlacedLast = mayFollow(*entity)};
    const KxArray<KxGePoint3d> points = entity->getStretchPoints();
    for (int i = 0; i < points.length(); ++i)
      if (window.contains(points[i])) caught.points.indices.append(i);
    if (const auto* dimension = liveObject<KxDbDimension>(id))
      caught.points.withText =
          !dimension->isUsingDefaultTextPosition() && window.contains(dimension->textPosition());
    caught.isWhole = points.isEmpty() && window.containsAllOf(*entity);
    if (caught.isWhole || caught.points.withText || !caught.points.indices.isEmpty()) all.push_back(caught);
  }
  return all;
}

Kstx::ErrorStatus stretch(const Caught& caught, const KxGeVector3d& way) {
  const KxDbObjectPointer<KxDbEntity> entity(caught.id, KxDb::kForWrite);
  if (!entity) return entity.status();
  return caught.isWhole ? entity->transformBy(KxGeMatrix3d::translation(way))
                        : entity->moveStretchPointsAt(caught.points.indices, way);
}

}  // namespace

void stretchObjects() {
  CrossingWindow window;
  KxGeVector3d way;
  if (!askUserPoint(L"Specify first corner of crossing window: ", window.corner) ||
      kxedGetCorner(window.corner, L"Specify opposite corner: ", window.opposite) != RTNORM)
    return;
  window.toUser = worldToUser();
  std::vector<Caught> all = caughtBy(window);
  kxutPrintf(L"%d found\n", all.size());
  KxArray<KxDbObjectId> ids;
  for (const Caught& caught : all) ids.append(caught.id);
  if (!askWay(way) || way.isZeroLength() || !stayFinite(ids, KxGeMatrix3d::translation(way))) return;
  std::stable_partition(all.begin(), all.end(), [](const Caught& caught) { return !caught.isPlacedLast; });
  Journal& journal = workingDrawing()->state().journal;
  for (const Caught& caught : all) {
    letUserStop();
    journal.keep(caught.id);  // a step, also when what it follows keeps it where it is
    complainOfChange(caught.isPlacedLast ? stretchFollowing(caught.id, caught.points, way)
                                         : stretch(caught, way));
  }
  journal.holdStep();
}
