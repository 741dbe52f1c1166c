/*
 * Stretches what a crossing window catches. caughtBy lists the objects with the indices of their
 * stretch points inside the window, the user then gives a displacement, and each object is moved
 * by those points or as a whole. Objects that may follow others wait until the rest have moved and
 * go through stretchFollowing instead of stretch. Each change that succeeds is entered in the
 * journal, and holdStep comes once, after the last.
 */
#include <algorithm>

#include "host/commands/moving_commands.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/reference_edit_task.h"
#include "host/kxcore/scripts.h"
#include "host/kxcore/stoppable_work.h"
#include "host/kxcore/working_drawing.h"
#include "host/kxdb/dimensions/stretching.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/viewed_through.h"
#include "host/kxdb/viewports_at.h"
#include "host/kxgi/replay.h"
#include "host/view/pick_window.h"
#include "kxcore/print.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dimension.h"

namespace {

// Either some points of an object move or the object moves as a whole; isWhole decides, and points
// are then not looked at by stretch.
struct Caught {
  KxDbObjectId id;
  bool isPlacedLast;  // after what it may follow
  CaughtPoints points = {};
  bool isWhole = false;  // of what has no points to stretch
};

// What it crosses, as for any choice of objects. A dimension also has the points that it measures, from which
// its lines keep away.
bool reaches(const PickWindow& window, KxDbObjectId id) {
  return liveObject<KxDbDimension>(id) ? window.isInView(id) : window.containsSomeOf(id);
}

// A viewport goes with its outline when all of that does, and nothing when a layer locks either.
void catchViewports(std::vector<Caught>& all) {
  for (const auto& [viewport, outline] :
       cutViewports(*liveObject<KxDbBlockTableRecord>(workingDrawing()->currentSpaceId()))) {
    // Searched afresh for each viewport, since push_back may move the list in memory and make an
    // older iterator useless.
    const auto caught =
        std::find_if(all.begin(), all.end(), [id = outline](const Caught& one) { return one.id == id; });
    if (caught == all.end()) continue;
    const int points = liveObject<KxDbEntity>(outline)->getStretchPoints().length();
    // An outline with four points of which three are caught changes its form, so its viewport
    // stays out of the list.
    if (!caught->isWhole && caught->points.indices.length() != points) continue;
    const Caught whole{.id = viewport, .isPlacedLast = false, .isWhole = true};
    // A locked viewport takes over the entry of its outline, so that the outline doesn't move
    // without it. A locked outline keeps its entry, and the viewport isn't added.
    if (isOnLockedLayer(*liveObject<KxDbEntity>(viewport)))
      *caught = whole;
    else if (!isOnLockedLayer(*liveObject<KxDbEntity>(outline)))
      all.push_back(whole);
  }
}

std::vector<Caught> caughtBy(const PickWindow& window) {
  const ViewedThrough inWork(*workingDrawing());
  std::vector<Caught> all;
  for (const KxDbObjectId& id : shownEntities(*workingDrawing())) {
    letUserStop();
    auto* entity = liveObject<KxDbEntity>(id);
    if (!canBeChosen(*entity)) continue;
    Caught caught{.id = id, .isPlacedLast = mayFollow(*entity)};
    const KxArray<KxGePoint3d> points = entity->getStretchPoints();
    for (int i = 0; i < points.length(); ++i)
      if (window.contains(points[i])) caught.points.indices.append(i);
    // Text counts as a point of its own once it stands away from its default place.
    if (const auto* dimension = liveObject<KxDbDimension>(id))
      caught.points.withText =
          !dimension->isUsingDefaultTextPosition() && window.contains(dimension->textPosition());
    // With no points to choose from, an object has to lie inside the window entirely, or it stays.
    caught.isWhole = points.isEmpty() && window.containsAllOf(id);
    const bool isCaught = caught.isWhole || caught.points.withText || !caught.points.indices.isEmpty();
    if (isCaught && reaches(window, id)) all.push_back(caught);
  }
  // Has to wait for the full list, because it looks up the outlines there, and an outline may be
  // listed after its viewport.
  catchViewports(all);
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
  KxGePoint3d corner, opposite;
  KxGeVector3d way;
  if (askForObjectAt(L"Specify first corner of crossing window: ", corner) != RTNORM ||
      askForCorner(corner, opposite) != RTNORM)
    return;
  std::vector<Caught> all = caughtBy(PickWindow::justGiven(corner, opposite));
  kxutPrintf(L"%d found\n", all.size());
  if (all.empty() && !isAnsweredUnseen()) return;  // else the answers to the other question are there
  KxArray<KxDbObjectId> ids;
  for (const Caught& caught : all) ids.append(caught.id);
  // All objects are tested against the displacement before the first one changes, so a move too
  // far for one of them leaves the others alone too.
  if (!askWay(way) || way.isZeroLength() || !stayFinite(ids, KxGeMatrix3d::translation(way))) return;
  // The order within both groups stays. A dimension, a line and a circle become line, circle,
  // dimension, so the dimension finds what it measures in its new place.
  std::stable_partition(all.begin(), all.end(), [](const Caught& caught) { return !caught.isPlacedLast; });
  Journal& journal = workingDrawing()->state().journal;
  for (const Caught& caught : all) {
    letUserStop();
    const Kstx::ErrorStatus status =
        caught.isPlacedLast ? stretchFollowing(caught.id, caught.points, way) : stretch(caught, way);
    complainOfChange(status);
    // A step, also when what it follows keeps it where it is.
    if (status == Kstx::eOk) journal.keep(caught.id);
  }
  journal.holdStep();
}
