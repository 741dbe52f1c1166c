#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"

// A segment that is shorter than the tolerance holds no point.
bool isPointOnSegment(const KxGePoint3d& start, const KxGePoint3d& end, const KxGePoint3d& point,
                      double tolerance);

// The point nearest to the lower left corner of all, as seen in the x-y plane; -1 when there is none.
int findPivotIndex(const KxArray<KxGePoint3d>& points);
// Puts the points in order around that one, which comes first: against the clock, and the nearer ones of a
// line first.
bool sortPointsAroundPivot(KxArray<KxGePoint3d>& points);
