#pragma once

#include "kxbase/geometry.h"

// A direction in the plane of a normal, as entities keep it: by its angle.
struct Facing {
  KxGeVector3d normal;
  double rotation;
};

double angleInPlane(const KxGeVector3d& along, const KxGeVector3d& normal);
Facing transformed(const KxGeMatrix3d& transform, const Facing& facing);

// A text that a transform mirrors stays readable: one of its axes turns round, and what stood on one side of
// its alignment point then stands on the other.
struct TextFacing {
  KxGeVector3d normal;
  KxGeVector3d direction;
  bool turnsAcross = false;
  bool turnsUpward = false;
};

// What an uneven transform makes of a text: its place, the direction of its base line and the height of its
// letters, which stay as they are otherwise.
KxGeMatrix3d evenedOut(const KxGeMatrix3d& transform, const KxGePoint3d& place, const KxGeVector3d& normal,
                       const KxGeVector3d& direction);

TextFacing transformedText(const KxGeMatrix3d& transform, const KxGeVector3d& normal,
                           const KxGeVector3d& direction);
