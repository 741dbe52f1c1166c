#pragma once

#include <memory>
#include <vector>

#include "kxdb/curves.h"

// A bulge within this is none.
constexpr double kStraightBulge = 1e-10;

struct BulgePoint {
  KxGePoint3d point;
  double bulge = 0;
};

// The segments of a polyline; each parameter counts the vertices before it.
KxArray<KxDbCurvePiece> bulgePieces(const std::vector<BulgePoint>& points, bool isClosed,
                                    const KxGeVector3d& normal);

// A segment as an entity: a line, or an arc that starts where the piece ends when that goes with the clock.
std::unique_ptr<KxDbCurve> segmentOf(const KxDbCurvePiece& piece);
