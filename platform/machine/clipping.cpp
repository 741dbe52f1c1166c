/*
 * Cuts drawn elements to a rectangle in device coordinates and narrows the clip of a context. A
 * line or an area is cut at one edge of the rectangle after another, each pass working on the
 * points that the pass before left. HDC__::add calls cut for a context with a clip, and drops the
 * element when the answer is false.
 */
#include <algorithm>
#include <array>
#include <utility>

#include "platform/machine/device_context.h"

namespace {

using Points = std::vector<Drawn::Point>;

// What lies on one side of a line; the distance is positive there.
template <typename Distance>
Points cutAt(const Points& points, bool isClosed, Distance distance) {
  Points rest;
  for (std::size_t i = 0; i < points.size(); ++i) {
    const Drawn::Point& point = points[i];
    const double here = distance(point);
    // A closed shape also has an edge from its last point back to its first; an open line starts
    // with the second point.
    if (i > 0 || isClosed) {
      const Drawn::Point& before = points[i > 0 ? i - 1 : points.size() - 1];
      const double there = distance(before);
      if ((here < 0) != (there < 0)) {
        // One distance is negative and the other isn't, so the divisor can't be zero. With there =
        // -2 and here = 6 the part is 0.25, a quarter of the way from before to point.
        const double part = there / (there - here);
        rest.push_back({before.x + (point.x - before.x) * part, before.y + (point.y - before.y) * part});
      }
    }
    if (here >= 0) rest.push_back(point);
  }
  return rest;
}

}  // namespace

// Lines are single ones here, and what isn't made of points stays whole where it begins inside.
bool cut(Drawn& element, const DeviceArea& area) {
  const bool isArea = element.shape == Drawn::Area;
  Points points = element.points;
  // Only the copy is shortened, so a picture keeps its second corner in element.points.
  if (element.shape != Drawn::Line && !isArea) points.resize(1);
  points = cutAt(points, isArea, [&](const Drawn::Point& p) { return p.x - area.left; });
  points = cutAt(points, isArea, [&](const Drawn::Point& p) { return area.right - p.x; });
  points = cutAt(points, isArea, [&](const Drawn::Point& p) { return p.y - area.top; });
  points = cutAt(points, isArea, [&](const Drawn::Point& p) { return area.bottom - p.y; });
  if (points.empty()) return false;
  if (element.shape == Drawn::Line || isArea) element.points = std::move(points);
  return true;
}

int IntersectClipRect(HDC context, int left, int top, int right, int bottom) {
  const Drawn::Point a = context->toDevice(left, top), b = context->toDevice(right, bottom);
  // A mapping can reverse an axis, so the corners are sorted before they serve as edges.
  DeviceArea area{std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
  if (const auto& before = context->clip)
    area = {std::max(area.left, before->left), std::max(area.top, before->top),
            std::min(area.right, before->right), std::min(area.bottom, before->bottom)};
  // An empty intersection is kept too: with left 30 and right 20 no point passes both cuts.
  context->clip = area;
  return area.left < area.right && area.top < area.bottom ? SIMPLEREGION : NULLREGION;
}
