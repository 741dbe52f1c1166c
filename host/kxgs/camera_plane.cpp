/*
 * Walks along the points and cuts where the depth passes kNearestDepth.
 */
#include "host/kxgs/camera_plane.h"

std::vector<std::vector<KxGePoint3d>> partsBeforeCamera(const KxGeMatrix3d& toDevice,
                                                        const std::vector<KxGePoint3d>& line, bool isArea) {
  std::vector<std::vector<KxGePoint3d>> parts;
  if (line.empty()) return parts;
  // An area goes on from its last point to its first one.
  KxGePoint3d last = isArea ? line.back() : line.front();
  double lastDepth = depthBefore(toDevice, last);
  bool isInPart = isArea;
  for (const KxGePoint3d& point : line) {
    const double depth = depthBefore(toDevice, point);
    const bool isSeen = depth >= kNearestDepth, wasSeen = lastDepth >= kNearestDepth;
    // A line begins a new part whenever it comes into sight, an area just once. An area may also
    // begin with the cut on its closing side, hence wasSeen.
    if (parts.empty() ? isSeen || wasSeen : isSeen && !isInPart) parts.emplace_back();
    if (isSeen != wasSeen)
      parts.back().push_back(last + (point - last) * ((kNearestDepth - lastDepth) / (depth - lastDepth)));
    if (isSeen) parts.back().push_back(point);
    isInPart = isArea || isSeen;
    last = point;
    lastDepth = depth;
  }
  return parts;
}
