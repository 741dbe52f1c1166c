#include "host/kxgs/fitting.h"

#include <algorithm>
#include <limits>

namespace {

constexpr double kExact = 1e-12;
constexpr double kInfinite = std::numeric_limits<double>::infinity();

// Where a point lies along one axis of the field, and how much smaller it is shown than in the plane through
// the target.
struct Seen {
  double at;
  double depth;
};

// The ends of the stretch along the axis in which the field's middle may lie when it reaches so far to both
// sides. They have changed places when that isn't far enough.
struct Stretch {
  Seen low{-kInfinite, 1};
  Seen high{kInfinite, 1};
};
Stretch middles(const std::vector<Seen>& points, double reach) {
  Stretch stretch;
  const auto offset = [&](const Seen& seen) { return reach * seen.depth; };
  for (const Seen& seen : points) {
    if (seen.at - offset(seen) > stretch.low.at - offset(stretch.low)) stretch.low = seen;
    if (seen.at + offset(seen) < stretch.high.at + offset(stretch.high)) stretch.high = seen;
  }
  return stretch;
}

// The least reach at which the field shows all the points. Each round finds the two that stand in the way.
double leastReach(const std::vector<Seen>& points) {
  for (double reach = 0;;) {
    const Stretch stretch = middles(points, reach);
    const double wanted = (stretch.low.at - stretch.high.at) / (stretch.low.depth + stretch.high.depth);
    if (!(wanted > reach * (1 + kExact))) return reach;
    reach = wanted;
  }
}

double middle(const std::vector<Seen>& points, double reach) {
  const Stretch stretch = middles(points, reach);
  return (stretch.low.at - reach * stretch.low.depth + stretch.high.at + reach * stretch.high.depth) / 2;
}

// What lies behind the camera, or close before it, comes before it when the nearest point is in the plane
// through the target.
void stepBack(KxGsView& view, std::vector<KxGePoint3d>& eye) {
  constexpr double kClose = 0.95;
  const auto isBehind = [](const KxGePoint3d& a, const KxGePoint3d& b) { return a.z < b.z; };
  const double nearest = std::max_element(eye.begin(), eye.end(), isBehind)->z;
  if (nearest < kClose * view.position().distanceTo(view.target())) return;
  view.dolly(0, 0, nearest);
  for (KxGePoint3d& point : eye) point.z -= nearest;
}

}  // namespace

void scaleField(KxGsView& view, double factor) {
  view.setView(view.position(), view.target(), view.upVector(), view.fieldWidth() * factor,
               view.fieldHeight() * factor,
               view.isPerspective() ? KxGsView::kPerspective : KxGsView::kParallel);
}

void fitPoints(KxGsView& view, std::vector<KxGePoint3d> eye) {
  if (eye.empty()) return;
  if (view.isPerspective()) stepBack(view, eye);
  const double distance = view.position().distanceTo(view.target());
  std::vector<Seen> x, y;
  for (const KxGePoint3d& point : eye) {
    const double depth = view.isPerspective() && distance > 0 ? 1 - point.z / distance : 1;
    x.push_back({point.x, depth});
    y.push_back({point.y, depth});
  }
  const double scale = 2 * std::max(leastReach(x) / view.fieldWidth(), leastReach(y) / view.fieldHeight());
  view.dolly(middle(x, scale * view.fieldWidth() / 2), middle(y, scale * view.fieldHeight() / 2), 0);
  if (scale > 0) scaleField(view, scale);
}

KxGeMatrix3d axesOf(const KxGsView& view) {
  return view.viewingMatrix() * KxGeMatrix3d::translation(view.target().asVector());
}
