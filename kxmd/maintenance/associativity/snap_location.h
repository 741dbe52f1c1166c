#pragma once

#include "maintenance/associativity/point_refs.h"

// The object in the dimension's own space, or the one that a viewport shows there.
KxDbObjectId outerId(const KxDbFullSubentPath& path);

// Whether the reference's geometry is there and still tells the association of its changes.
bool pointRefStillAttached(const KxDbDimAssoc& association, const KxDbOsnapPointRef& reference);

enum class SnapLocation {
  Unavailable = -1,  // of geometry that can't be reached now
  Lost = 0,
  Found = 1
};
// Where the reference has its point now, starting from where the point was, and the parameter for the
// reference to keep. When the point was moved together with its geometry, its place there says more than the
// parameter of before.
enum class SnapStart { Parameter, Point };
SnapLocation locateSnapPoint(const KxDbDimAssoc& association, const KxDbOsnapPointRef& reference,
                             KxGePoint3d& point, double& nearPointParam,
                             SnapStart start = SnapStart::Parameter);

bool snapModeFits(const KxDbEntity& entity, int mode);
// Which of several places is meant: the one nearest to an earlier point or parameter.
int pickSnapCandidate(const KxDbEntity& entity, double param, const KxGePoint3d& point, int mode,
                      const KxArray<KxGePoint3d>& candidates);
