#pragma once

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
