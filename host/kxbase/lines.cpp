/*
 * Measures angles, projects points, meets lines and turns a bulge into an arc, with angles in
 * radians. Lines are endless and given by a point and a direction of whatever length but 0, which
 * each method allows for by itself.
 */
#include "kxbase/lines.h"

#include <algorithm>
#include <numbers>

namespace {
constexpr double kFullTurn = 2 * std::numbers::pi;
}

double KxGeVector3d::angleTo(const KxGeVector3d& v) const {
  // From 0 to pi. Both arguments grow with the lengths, so neither vector needs length 1, and near
  // 0 and pi this stays exact where an arc cosine would not.
  return std::atan2(crossProduct(v).length(), dotProduct(v));
}

double KxGeVector3d::angleTo(const KxGeVector3d& v, const KxGeVector3d& about) const {
  const double angle = angleTo(v);
  // Counter-clockwise as seen with the third vector pointing at the viewer: from x to y it is pi /
  // 2 about z, but 3 pi / 2 about -z.
  return crossProduct(v).dotProduct(about) < 0 && angle > 0 ? kFullTurn - angle : angle;
}

KxGeVector3d KxGeVector3d::rotateBy(double angle, const KxGeVector3d& axis) const {
  return KxGeMatrix3d::rotation(angle, axis) * *this;
}

KxGePoint3d KxGePoint3d::project(const KxGePlane& plane, const KxGeVector3d& along) const {
  const double speed = plane.normal.dotProduct(along);
  // Both products hold the normal once, so its length cancels out. Where the direction runs along
  // the plane, the point stays where it is.
  return speed == 0 ? *this : *this + along * (plane.normal.dotProduct(plane.point - *this) / speed);
}

bool KxGeLine3d::intersectWith(const KxGeLine3d& other, KxGePoint3d& meeting, const KxGeTol& tol) const {
  const KxGeVector3d a = direction.normal(), b = other.direction.normal(), across = a.crossProduct(b);
  const double square = across.dotProduct(across);
  // Far from the origin the ends of short lines are rounded so much that parallel ones differ by more.
  const double turned = 2e-15 * std::max(point.asVector().length(), other.point.asVector().length()) *
                        (1 / direction.length() + 1 / other.direction.length());
  // Negated so that a length that isn't a number also counts as parallel.
  if (!(std::sqrt(square) > std::max(tol.equalVector, turned))) return false;
  const KxGeVector3d between = other.point - point;
  // These are the points where each line comes closest to the other. On skew lines they lie apart,
  // which the distance check below turns down.
  const KxGePoint3d own = point + a * (between.crossProduct(b).dotProduct(across) / square);
  const KxGePoint3d others = other.point + b * (between.crossProduct(a).dotProduct(across) / square);
  const double rounding = 1e-14 * std::max(own.asVector().length(), others.asVector().length());
  if (own.distanceTo(others) > std::max(tol.equalPoint, rounding)) return false;
  meeting = own;
  return true;
}

KxGePoint3d KxGeLine3d::closestPointTo(const KxGePoint3d& beside) const {
  // Dividing by the squared length makes up for a direction that isn't of length 1.
  return point + direction * ((beside - point).dotProduct(direction) / direction.dotProduct(direction));
}

KxGeCircArc KxGeCircArc::ofBulge(const KxGePoint2d& from, const KxGePoint2d& to, double bulge) {
  const double x = (to.x - from.x) / 2, y = (to.y - from.y) / 2;
  // The bulge is the tangent of a quarter of the arc's angle and must not be 0. With 1, a half
  // circle, this is 0 and the centre lies in the middle of the chord.
  const double aside = (1 - bulge * bulge) / (2 * bulge);  // in halves of the chord, to its left
  const KxGePoint2d center{from.x + x - y * aside, from.y + y + x * aside};
  // The arc runs counter-clockwise, so a negative bulge swaps its ends. Its end angle may pass a
  // full turn, as it is the start plus the arc's angle.
  const KxGePoint2d& start = bulge < 0 ? to : from;
  const double angle = kxutAngle(center, start);
  return {{center.x, center.y, 0},
          std::hypot(from.x - center.x, from.y - center.y),
          angle,
          angle + 4 * std::atan(std::abs(bulge))};
}

double kxutAngle(const KxGePoint2d& from, const KxGePoint2d& to) {
  const double angle = std::atan2(to.y - from.y, to.x - from.x);
  // From -pi to pi over to 0 up to a full turn.
  return angle < 0 ? angle + kFullTurn : angle;
}
