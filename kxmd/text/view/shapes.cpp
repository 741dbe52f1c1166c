/*
 * Turns a box into points for drawing and tests whether a point lies in it.
 */
#include "text/view/shapes.h"

#include <array>

#include "text/model/tolerance.h"

namespace {

// The fifth point repeats the first, which closes the polyline of drawBox(); fillBox() passes
// four, as a polygon closes itself.
std::array<KxGePoint3d, 5> cornersOf(const ShapeBox& box) {
  const auto [x, y, z] = box.corner;
  return {{{x, y, z},
           {x, y - box.height, z},
           {x + box.width, y - box.height, z},
           {x + box.width, y, z},
           {x, y, z}}};
}

}  // namespace

// Edges count as inside, widened by the tolerance; z is ignored.
bool ShapeBox::contains(double x, double y) const {
  return x >= corner.x - kTolerance && x <= corner.x + width + kTolerance &&
         y >= corner.y - height - kTolerance && y <= corner.y + kTolerance;
}

void drawLine(KxGiGeometry& geometry, const KxGePoint3d& from, const KxGePoint3d& to) {
  const KxGePoint3d ends[] = {from, to};
  geometry.polyline(2, ends);
}

void drawBox(KxGiGeometry& geometry, const ShapeBox& box) { geometry.polyline(5, cornersOf(box).data()); }
void fillBox(KxGiGeometry& geometry, const ShapeBox& box) { geometry.polygon(4, cornersOf(box).data()); }
