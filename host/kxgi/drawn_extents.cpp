#include "host/kxgi/drawn_extents.h"

#include <algorithm>

#include "host/kxgi/replay.h"

Box::Box(const std::vector<KxGePoint3d>& points) {
  for (const KxGePoint3d& point : points) add(point);
}

void Box::add(const KxGePoint3d& p) {
  least = {std::min(least.x, p.x), std::min(least.y, p.y), std::min(least.z, p.z)};
  most = {std::max(most.x, p.x), std::max(most.y, p.y), std::max(most.z, p.z)};
}

Box DrawnExtents::of(KxDbObjectId space, const KxGeMatrix3d& worldToAxes) {
  constexpr std::size_t kMostKept = 8;  // an orbit asks for a new direction each time
  for (const Known& known : known_)
    if (known.space == space && known.worldToAxes == worldToAxes) return known.box;

  Picture picture{KxGsView()};
  drawSpace(picture, space);
  Box box;
  for (const Picture::Element& element : picture.elements())
    for (const KxGePoint3d& point : element.points) box.add(worldToAxes * point);
  if (known_.size() == kMostKept) known_.erase(known_.begin());
  known_.push_back({space, worldToAxes, box});
  return box;
}
