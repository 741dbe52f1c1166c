#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"

struct KxGeClipUtils {
  // The parts of a polygon that lie within a convex one, none when it lies outside. A part may run back and
  // forth along the edges of the convex one. False when the convex one has no area.
  static bool clipClosedPolylineBySimplePolygon(const KxArray<KxGePoint2d>& polygon,
                                                const KxArray<KxGePoint2d>& within,
                                                KxArray<KxArray<KxGePoint2d>>& parts);
};
