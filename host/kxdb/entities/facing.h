#pragma once

#include "kxbase/geometry.h"

// A direction in the plane of a normal, as entities keep it: by its angle.
struct Facing {
  KxGeVector3d normal;
  double rotation;
};

double angleInPlane(const KxGeVector3d& along, const KxGeVector3d& normal);
Facing transformed(const KxGeMatrix3d& transform, const Facing& facing);
