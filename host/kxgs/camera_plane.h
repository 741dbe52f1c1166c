#pragma once

#include <algorithm>
#include <vector>

#include "kxbase/geometry.h"

// What lies at the camera or behind it isn't seen, though a place on the screen can be worked out for it too.

// How far before the camera that a transform leads to a point lies; its target is at 1. Without perspective
// everything is there.
inline double depthBefore(const KxGeMatrix3d& toDevice, const KxGePoint3d& point) {
  const auto& last = toDevice.entry[3];
  return last[0] * point.x + last[1] * point.y + last[2] * point.z + last[3];
}

constexpr double kNearestDepth = 1e-4;

inline bool isBeforeCamera(const KxGeMatrix3d& toDevice, const KxGePoint3d& point) {
  return depthBefore(toDevice, point) >= kNearestDepth;
}
inline bool areBeforeCamera(const KxGeMatrix3d& toDevice, const std::vector<KxGePoint3d>& points) {
  return std::all_of(points.begin(), points.end(),
                     [&](const KxGePoint3d& point) { return isBeforeCamera(toDevice, point); });
}

// What is seen of a line, or of the area that it encloses; that is one part at the most.
std::vector<std::vector<KxGePoint3d>> partsBeforeCamera(const KxGeMatrix3d& toDevice,
                                                        const std::vector<KxGePoint3d>& line, bool isArea);
