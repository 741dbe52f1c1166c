#include "host/kxgi/drawn_extents.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxgi/picture.h"
#include "kxdb/block.h"

namespace {

struct Reach {
  KxDbObjectId entity;
  Box most;  // along the axes that are asked for
};

// Puts first what reaches farthest: within that, the others don't matter.
void sortFarthest(std::vector<Reach>& all) {
  constexpr double KxGePoint3d::*kParts[] = {&KxGePoint3d::x, &KxGePoint3d::y, &KxGePoint3d::z};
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

}  // namespace

Box DrawnExtents::of(KxDbObjectId space, const KxGeMatrix3d& worldToAxes) {
  constexpr std::size_t kMostKept = 8;  // an orbit asks for a new direction each time
  const KxDbObjectId through = Host::current().drawings.viewedThrough;
  for (const Known& known : known_)
    if (known.space == space && known.viewedThrough == through && known.worldToAxes == worldToAxes)
      return known.box;

  const BoxTransform toAxes(worldToAxes);
  Box anywhere, box;
  std::swap(anywhere.least, anywhere.most);
  std::vector<Reach> all;
  for (const KxDbObjectId id : shownEntities(*KxDbObjectPointer<KxDbBlockTableRecord>(space))) {
    const Box* own = entities.find(id);
    if (!own || !own->isEmpty()) all.push_back({id, own ? toAxes(*own) : anywhere});
  }
  sortFarthest(all);
  Picture picture{KxGsView()};
  for (const Reach& reach : all) {
    const KxDbObjectPointer<KxDbEntity> entity(box.contains(reach.most) ? KxDbObjectId() : reach.entity);
    if (!entity) continue;
    picture.clear();
    picture.draw(*entity);
    for (const Picture::Element& element : picture.elements())
      for (const KxGePoint3d& point : element.points) box.add(worldToAxes * point);
  }
  if (known_.size() == kMostKept) known_.erase(known_.begin());
  known_.push_back({space, through, worldToAxes, box});
  return box;
}
