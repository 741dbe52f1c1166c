#pragma once

#include <memory>

#include "kxdb/entity.h"
#include "utility/drawn_traits.h"

// A run of points as a polyline: in one plane where they lie in one. What lies on a line has the plane of its
// text, unless it rises above that. Null for fewer than 2 points.
std::unique_ptr<KxDbEntity> makePolylineFromPoints(const std::vector<KxGePoint3d>& points,
                                                   const KxGeVector3d& textNormal, const DrawnTraits& traits);
