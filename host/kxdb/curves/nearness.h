#pragma once

#include <algorithm>

#include "kxbase/geometry.h"

// How far computed points may lie apart and still be the same.
inline double nearness(const KxGePoint3d& point) {
  return std::max(1e-9, 1e-13 * std::max({std::abs(point.x), std::abs(point.y), std::abs(point.z)}));
}
inline bool isNear(const KxGePoint3d& a, const KxGePoint3d& b) { return a.distanceTo(b) <= nearness(a); }
