#pragma once

#include "kxbase/geometry.h"
#include "kxbase/status.h"

// Geometry beyond single points and vectors.
class GeExInterface {
 public:
  static GeExInterface* get();

  // Of the plane through the points, in the direction in which they go round. It stays as given where they
  // lie on one line. eNotApplicable when they don't lie in one plane.
  Kstx::ErrorStatus planeNormal(int count, const KxGePoint3d* points, KxGeVector3d& normal,
                                const KxGeTol& tol = KxGeContext::gTol) const;
};
