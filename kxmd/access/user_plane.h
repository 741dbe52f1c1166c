#pragma once

#include <cmath>

#include "kxcore/coordinates.h"

// The user's x axis, and what stands upright on his plane, in world coordinates.
inline KxGeVector3d userXAxis() { return kxdbUcs2Wcs(KxGeVector3d::kXAxis); }
inline KxGeVector3d userNormal() {
  return userXAxis().crossProduct(kxdbUcs2Wcs(KxGeVector3d::kYAxis)).normal();
}

// The rotation that texts and block references have there when they stand along that axis.
inline double userRotation() {
  const KxGeVector3d normal = userNormal();
  return normal.perpVector().angleTo(userXAxis(), normal);
}

// The angle from the user's x axis at which he sees one that an object keeps in its own plane.
inline double seenAngle(const KxGeVector3d& normal, double angle) {
  const KxGeVector3d seen =
      kxdbWcs2Ucs(KxGeMatrix3d::planeToWorld(normal) * KxGeVector3d{std::cos(angle), std::sin(angle), 0});
  return std::atan2(seen.y, seen.x);
}
