#pragma once

#include <algorithm>
#include <memory>

#include "kxdb/curves.h"
#include "kxdb/subentity.h"
#include "kxdb/vertex_polylines.h"

// Of an arc, a circle or a segment of a polyline; the radius of everything else is 0.
struct ArcGeometry {
  double radius = 0;
  KxGePoint3d center = {};
  double startAngle = 0;
  double endAngle = 0;
};
// The segment of a polyline that a path's part stands for; -1 when it has none.
inline int segmentIndex(const KxDbFullSubentPath& path) { return std::max(path.subentIndex(), 0) - 1; }
ArcGeometry getArcGeometry(const KxDbEntity& entity, int segment);

// The segment that starts at a vertex of a polyline, in the polyline's space.
std::unique_ptr<KxDbEntity> makeSegmentEntityFor2dVertex(KxDbObjectId polyline, const KxDb2dVertex& vertex);
std::unique_ptr<KxDbEntity> makeSegmentLineFor3dVertex(KxDbObjectId polyline,
                                                       const KxDb3dPolylineVertex& vertex);

// Between a curve's own parameter and the one that references keep, which for a line is a part of its length.
void convertCurveParam(const KxDbCurve& curve, double& param, bool normalise);

// From one point to another in the XY plane; the given angle, brought to less than a full turn, when they are
// one.
double angleOrDefault(const KxGePoint3d& from, const KxGePoint3d& to, double otherwise);
