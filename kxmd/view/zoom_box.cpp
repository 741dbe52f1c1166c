#include "view/zoom_box.h"

#include "kxgi/draw.h"

namespace {

void drawRectangle(KxGiGeometry& geometry, const KxGePoint3d& a, const KxGePoint3d& b) {
  const KxGePoint3d outline[] = {a, {b.x, a.y, a.z}, {b.x, b.y, b.z}, {a.x, b.y, b.z}, a};
  geometry.polyline(5, outline);
}

}  // namespace

void CVrZoomDynEntity::centreOn(const KxGePoint3d& point) {
  corner = point - KxGeVector3d{width / 2, height() / 2, 0};
}

void CVrZoomDynEntity::widenTo(const KxGePoint3d& point) {
  constexpr double kNarrowest = 1e-10;  // a box without any width can't be zoomed to
  corner.y = point.y - height() / 2;
  const double wanted = std::abs(point.x - corner.x);
  if (wanted > kNarrowest) width = wanted;
}

bool CVrZoomDynEntity::subWorldDraw(KxGiWorldDraw* draw) {
  constexpr std::uint16_t kBlue = 5, kGreen = 3;
  drawRectangle(draw->geometry(), corner, opposite());
  draw->subEntityTraits().setColor(kBlue);
  drawRectangle(draw->geometry(), allMin, allMax);
  draw->subEntityTraits().setColor(kGreen);
  drawRectangle(draw->geometry(), viewMin, viewMax);
  return true;
}
