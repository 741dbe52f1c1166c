#pragma once

#include "kxbase/geometry.h"

// How a view turned by itself when the last orbit ended, so that the next one can go on with it.
struct COrbitPreData {
  KxGePoint3d startPoint;  // that was pressed, in eye coordinates
  KxGeVector3d spinAxis;
  double spinAngle = 0;  // radians for each tick
  bool valid = false;
};

extern COrbitPreData orbitSpinState;
