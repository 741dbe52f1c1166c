/*
 * Rounds coordinates to whole pixels and holds those out of range at the limits of LONG.
 */
#pragma once

#include <cmath>
#include <limits>

#include "kxbase/geometry.h"
#include "win/types.h"

inline LONG toPixel(double value) {
  using Limits = std::numeric_limits<LONG>;
  /* Written as a negation so that NaN ends here too. */
  if (!(value > Limits::min())) return Limits::min();
  return value < Limits::max() ? static_cast<LONG>(std::round(value)) : Limits::max();
}

inline POINT toPixel(const KxGePoint3d& point) { return {toPixel(point.x), toPixel(point.y)}; }
