#include "host/kxdb/entities/facing.h"

#include <cmath>

double angleInPlane(const KxGeVector3d& along, const KxGeVector3d& normal) {
  const KxGeVector3d flat = KxGeMatrix3d::planeToWorld(normal).inverse() * along;
  return std::atan2(flat.y, flat.x);
}

Facing transformed(const KxGeMatrix3d& transform, const Facing& facing) {
  const KxGeVector3d normal = (transform * facing.normal).normal();
  const KxGeVector3d direction = KxGeMatrix3d::planeToWorld(facing.normal) *
                                 KxGeVector3d{std::cos(facing.rotation), std::sin(facing.rotation), 0};
  return {normal, angleInPlane(transform * direction, normal)};
}
