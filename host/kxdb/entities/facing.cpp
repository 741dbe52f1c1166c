/*
 * Carries directions and texts through a transform, for entities that keep them by a normal and an
 * angle or a base line.
 */
#include "host/kxdb/entities/facing.h"

#include <cmath>

double angleInPlane(const KxGeVector3d& along, const KxGeVector3d& normal) {
  // The inverse turns world axes into those of the plane, so that x and y alone give the angle,
  // from -pi to pi.
  const KxGeVector3d flat = KxGeMatrix3d::planeToWorld(normal).inverse() * along;
  return std::atan2(flat.y, flat.x);
}

Facing transformed(const KxGeMatrix3d& transform, const Facing& facing) {
  const KxGeVector3d normal = (transform * facing.normal).normal();
  // The old normal gives the direction in the world; only the new angle is measured in the new
  // plane.
  const KxGeVector3d direction = KxGeMatrix3d::planeToWorld(facing.normal) *
                                 KxGeVector3d{std::cos(facing.rotation), std::sin(facing.rotation), 0};
  return {normal, angleInPlane(transform * direction, normal)};
}

KxGeMatrix3d evenedOut(const KxGeMatrix3d& transform, const KxGePoint3d& place, const KxGeVector3d& normal,
                       const KxGeVector3d& direction) {
  // Taking away the part along x makes y upright again: a slanted (0.5, 2) over x = (1, 0) becomes
  // (0, 2).
  const KxGeVector3d up = normal.crossProduct(direction), x = (transform * direction).normal(),
                     slanted = transform * up, y = slanted - x * slanted.dotProduct(x);
  const KxGeVector3d z =
      x.crossProduct(y) * ((transform * normal).dotProduct(x.crossProduct(y)) < 0 ? -1 : 1);
  // All three axes have the length of y, so this scales evenly by the new letter height.
  return KxGeMatrix3d::translation((transform * place).asVector()) *
         KxGeMatrix3d::alignment({}, x * y.length(), y, z) *
         KxGeMatrix3d::alignment({}, direction, up, normal).inverse() *
         KxGeMatrix3d::translation(-place.asVector());
}

TextFacing transformedText(const KxGeMatrix3d& transform, const KxGeVector3d& normal,
                           const KxGeVector3d& direction) {
  constexpr double kAcross = 1e-9;  // the way back from there must be the same
  TextFacing to{(transform * normal).normal(), (transform * direction).normal()};
  const KxGeVector3d up = transform * normal.crossProduct(direction);
  if (to.normal.crossProduct(to.direction).dotProduct(up) > 0) return to;
  if (to.normal.dotProduct(normal) < 0) {
    to.normal = -to.normal;
    return to;
  }
  to.turnsAcross = to.direction.dotProduct(direction) < kAcross;
  to.turnsUpward = !to.turnsAcross;
  if (to.turnsAcross) to.direction = -to.direction;
  return to;
}
