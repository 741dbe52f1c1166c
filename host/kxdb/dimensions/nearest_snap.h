#pragma once

#include <optional>

#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

// A small box around a place, in the coordinates to which a transform leads.
struct SnapBox {
  KxGeMatrix3d toBox;
  KxGePoint3d middle;
  double reach = 0;
  int modes = ~0;  // to which kinds of points it reaches, by the bits of OSMODE
  // Where the transform leaves the depth out, of points behind each other that one goes first which lies as
  // deep along the sight as the level.
  KxGeVector3d sight = {};
  KxGePoint3d level = {};

  // How far a point lies from the middle, along the side where that is most.
  double distanceTo(const KxGePoint3d& point) const;
  double depthFromLevel(const KxGePoint3d& point) const {
    return std::abs((point - level).dotProduct(sight));
  }
};

// The point in the box, closest to its middle, to which others snap. At the given point, roughly the middle
// of the box, the viewports of a paper are looked through, or only the one that is given instead of it.
std::optional<KxGePoint3d> nearestSnap(const KxDbDatabase& drawing, KxDbObjectId spaceOrViewport,
                                       const KxGePoint3d& point, const SnapBox& box);
