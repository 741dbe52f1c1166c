#pragma once

#include <vector>

#include "kxbase/geometry.h"

// How far a shape lies from the pixel that its points are counted from.
struct PixelDistance {
  PixelDistance(const std::vector<KxGeVector3d>& points, bool isClosed);

  double toEdge;
  bool isInside = false;
};

double distanceToSegment(const KxGeVector3d& from, const KxGeVector3d& to);
