#include "access/point_order.h"

#include <cmath>
#include <utility>

namespace {

constexpr double kNothing = 1e-7;

double turn(const KxGePoint3d& pivot, const KxGePoint3d& a, const KxGePoint3d& b) {
  return (a.x - pivot.x) * (b.y - pivot.y) - (a.y - pivot.y) * (b.x - pivot.x);
}

bool isInOrder(const KxGePoint3d& pivot, const KxGePoint3d& a, const KxGePoint3d& b) {
  if (turn(pivot, a, b) <= -kNothing) return false;
  const double toA = pivot.distanceTo(a), toB = pivot.distanceTo(b), between = a.distanceTo(b);
  if (toA <= kNothing) return true;
  const bool areOnOneLine = toB <= kNothing || between <= kNothing ||
                            isPointOnSegment(pivot, a, b, kNothing) ||
                            std::abs(std::abs(toB - between) - toA) < kNothing;
  return !areOnOneLine || toA <= toB;
}

}  // namespace

bool isPointOnSegment(const KxGePoint3d& start, const KxGePoint3d& end, const KxGePoint3d& point,
                      double tolerance) {
  const double length = start.distanceTo(end), fromStart = start.distanceTo(point),
               fromEnd = end.distanceTo(point);
  if (tolerance >= length) return false;
  return tolerance >= fromStart || tolerance >= fromEnd || std::abs(fromStart + fromEnd - length) < tolerance;
}

int findPivotIndex(const KxArray<KxGePoint3d>& points) {
  constexpr double kSmaller = 1e-8;
  if (points.isEmpty()) return -1;
  KxGePoint3d corner{points[0].x, points[0].y, 0};
  for (const KxGePoint3d& point : points) {
    if (point.x < corner.x - kSmaller) corner.x = point.x;
    if (point.y < corner.y - kSmaller) corner.y = point.y;
  }
  int nearest = 0;
  for (int i = 1; i < points.length(); ++i)
    if (points[i].distanceTo(corner) < points[nearest].distanceTo(corner)) nearest = i;
  return nearest;
}

bool sortPointsAroundPivot(KxArray<KxGePoint3d>& points) {
  const int pivot = findPivotIndex(points);
  if (pivot < 0) return false;
  std::swap(points[pivot], points[0]);
  for (int i = 1; i < points.length() - 1; ++i)
    for (int k = i + 1; k < points.length(); ++k)
      if (!isInOrder(points[0], points[i], points[k])) std::swap(points[i], points[k]);
  return true;
}
