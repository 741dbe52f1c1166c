#include "access/screen_area.h"

#include "access/host_view.h"

namespace {

// Positive where c lies to one side of the way from a to b, negative to the other.
double side(const POINT& a, const POINT& b, const POINT& c) {
  return static_cast<double>(b.x - a.x) * (c.y - a.y) - static_cast<double>(b.y - a.y) * (c.x - a.x);
}

bool cross(const POINT& a, const POINT& b, const POINT& c, const POINT& d) {
  return side(a, b, c) * side(a, b, d) <= 0 && side(c, d, a) * side(c, d, b) <= 0;
}

bool isInside(const POINT& p, const std::array<POINT, 4>& corners) {
  int signs = 0;
  for (std::size_t i = 0; i < corners.size(); ++i)
    signs |= side(corners[i], corners[(i + 1) % corners.size()], p) >= 0 ? 1 : 2;
  return signs != 3;
}

}  // namespace

std::optional<RECT> drawingViewArea() {
  const KxGsView* view = currentGraphicsView();
  if (!view) return std::nullopt;
  KxGsPixelRect place;
  view->getViewport(place);
  const RECT area{place.lowerLeft.x, place.upperRight.y, place.upperRight.x, place.lowerLeft.y};
  return area.left < area.right && area.top < area.bottom ? std::optional(area) : std::nullopt;
}

bool contains(const RECT& area, const POINT& point) {
  return point.x >= area.left && point.x < area.right && point.y >= area.top && point.y < area.bottom;
}

bool touches(const RECT& area, const std::array<POINT, 4>& corners) {
  const std::array<POINT, 4> own{
      {{area.left, area.top}, {area.right, area.top}, {area.right, area.bottom}, {area.left, area.bottom}}};
  if (contains(area, corners[0]) || isInside(own[0], corners)) return true;
  for (std::size_t i = 0; i < corners.size(); ++i)
    for (std::size_t j = 0; j < own.size(); ++j)
      if (cross(corners[i], corners[(i + 1) % 4], own[j], own[(j + 1) % 4])) return true;
  return false;
}
