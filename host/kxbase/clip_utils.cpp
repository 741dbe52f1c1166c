#include "kxbase/clip_utils.h"

namespace {

using Polygon = KxArray<KxGePoint2d>;

// Twice the area of the triangle, above 0 when it runs counter-clockwise.
double turn(const KxGePoint2d& a, const KxGePoint2d& b, const KxGePoint2d& c) {
  return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

double area(const Polygon& polygon) {
  double twice = 0;
  for (int i = 2; i < polygon.length(); ++i) twice += turn(polygon[0], polygon[i - 1], polygon[i]);
  return twice / 2;
}

// Keeps what lies to the left of the line from a to b, or to its right for a side of -1.
Polygon cut(const Polygon& polygon, const KxGePoint2d& a, const KxGePoint2d& b, double side) {
  Polygon kept;
  for (int i = 0; i < polygon.length(); ++i) {
    const KxGePoint2d &from = polygon[i], &to = polygon[(i + 1) % polygon.length()];
    const double before = side * turn(a, b, from), after = side * turn(a, b, to);
    if (before >= 0) kept.append(from);
    if ((before < 0) == (after < 0) || before == 0 || after == 0) continue;
    const double part = before / (before - after);
    kept.append(KxGePoint2d{from.x + part * (to.x - from.x), from.y + part * (to.y - from.y)});
  }
  return kept;
}

}  // namespace

bool KxGeClipUtils::clipClosedPolylineBySimplePolygon(const Polygon& polygon, const Polygon& within,
                                                      KxArray<Polygon>& parts) {
  parts.removeAll();
  const double size = area(within);
  if (size == 0) return false;
  Polygon left = polygon;
  for (int i = 0; i < within.length(); ++i)
    left = cut(left, within[i], within[(i + 1) % within.length()], size > 0 ? 1 : -1);
  if (left.length() > 2) parts.append(std::move(left));
  return true;
}
