/*
 * Measures a line of points against the origin: how near its closest edge comes, and whether it
 * surrounds the origin.
 */
#include "host/view/pixel_distance.h"

#include <algorithm>

double distanceToSegment(const KxGeVector3d& from, const KxGeVector3d& to) {
  const KxGeVector3d along = to - from;
  const double square = along.dotProduct(along);
  // The clamp keeps the nearest point between both ends; a segment without length counts as its
  // first point.
  const double part = square > 0 ? std::clamp(-from.dotProduct(along) / square, 0.0, 1.0) : 0;
  return (from + along * part).length();
}

// Needs at least one point.
PixelDistance::PixelDistance(const std::vector<KxGeVector3d>& points, bool isClosed)
    : toEdge(points.front().length()) {
  for (std::size_t i = isClosed ? 0 : 1; i < points.size(); ++i) {
    const KxGeVector3d &from = points[i > 0 ? i - 1 : points.size() - 1], &to = points[i];
    toEdge = std::min(toEdge, distanceToSegment(from, to));
    // Each edge that crosses the positive x axis flips the answer. From (2,-1) to (4,1) it crosses
    // at 3. Ends on different sides also rule out a division by zero.
    if ((from.y > 0) != (to.y > 0) && from.x - from.y * (to.x - from.x) / (to.y - from.y) > 0)
      isInside = !isInside;
  }
}
