/*
 * Finds the box around the drawn objects of a space along given axes while drawing as few of them
 * as it can. Boxes that stay exact are added directly; the rest are looked at with the farthest
 * first, and skipped once the box found so far covers them. References are opened and their
 * contents go the same way, with the reference's transform put in. The last few results are kept.
 */
#include "host/kxgi/drawn_extents.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxdb/viewports_at.h"
#include "host/kxgi/picture.h"
#include "kxdb/block.h"
#include "kxdb/database.h"

namespace {

struct Reach {
  KxDbObjectId entity;
  Box most;  // along the axes that are asked for
};

// Puts first what reaches farthest: within that, the others don't matter.
void sortFarthest(std::vector<Reach>& all) {
  constexpr double KxGePoint3d::*kParts[] = {&KxGePoint3d::x, &KxGePoint3d::y, &KxGePoint3d::z};
  // At most six get a place in front, one for each end of each axis; the rest stay in no special
  // order.
  auto next = all.begin();
  for (const auto part : kParts)
    for (const bool isLeast : {true, false}) {
      if (next == all.end()) return;
      std::iter_swap(next, std::min_element(next, all.end(), [&](const Reach& a, const Reach& b) {
                       return isLeast ? a.most.least.*part < b.most.least.*part
                                      : a.most.most.*part > b.most.most.*part;
                     }));
      ++next;
    }
}

// Draws only what its box doesn't tell.
class Reaching {
 public:
  void add(const std::vector<KxDbObjectId>& entities, const KxGeMatrix3d& toAxes) {
    if (entities.empty()) return;
    const BoxTransform boxToAxes(toAxes);
    // All ids have to be of one drawing, since the first decides whose boxes are asked.
    EntityBoxes& boxes = EntityBoxes::of(*entities.front().database());
    std::vector<Reach> loose;
    for (const KxDbObjectId id : entities) {
      const EntityBox& own = boxes.find(id);
      const Box most = boxToAxes(own);
      if (own.isEmpty() || box.contains(most)) continue;
      // Under a slanted transform even an exact box grows, so only one that keeps the axes may
      // count without drawing.
      if (own.isTight && boxToAxes.keepsAxes())
        box.add(most);
      else
        loose.push_back({id, most});
    }
    sortFarthest(loose);
    // Asked again for each, since every look may have widened the box.
    for (const Reach& reach : loose)
      if (!box.contains(reach.most)) look(reach.entity, toAxes);
  }

  Box box;

 private:
  void look(KxDbObjectId id, const KxGeMatrix3d& toAxes) {
    if (const auto* reference = plainReference(id)) {
      const KxGeMatrix3d inside = toAxes * reference->blockTransform();
      const BoxTransform boxToAxes(inside);
      const ShownBlock block(*reference, [&](const EntityBox& own) { return !box.contains(boxToAxes(own)); });
      // Attribute texts already lie in the coordinates around the reference, so its transform is
      // for the contents alone.
      add(block.texts(), toAxes);
      return add(block.entities(), inside);
    }
    picture_.clear();
    picture_.draw(*liveObject<KxDbEntity>(id));
    for (const Picture::Element& element : picture_.elements())
      for (const KxGePoint3d& point : element.points) box.add(toAxes * point);
  }

  Picture picture_{KxGsView()};
};

}  // namespace

Box DrawnExtents::of(KxDbObjectId space, const KxGeMatrix3d& worldToAxes) {
  constexpr std::size_t kMostKept = 8;  // an orbit asks for a new direction each time
  const KxDbObjectId through = Host::current().drawings.viewedThrough;
  for (const Known& known : known_)
    if (known.space == space && known.viewedThrough == through && known.worldToAxes == worldToAxes)
      return known.box;

  Reaching reaching;
  const auto& block = *liveObject<KxDbBlockTableRecord>(space);
  reaching.add(shownEntities(block), worldToAxes);
  if (space == block.database()->paperSpaceId()) reaching.add(openViewports(block), worldToAxes);
  // The front one is the oldest.
  if (known_.size() == kMostKept) known_.erase(known_.begin());
  known_.push_back({space, through, worldToAxes, reaching.box});
  return reaching.box;
}
