#pragma once

#include "kxdb/angular_dimensions.h"
#include "kxdb/leader.h"
#include "kxdb/round_dimensions.h"
#include "maintenance/associativity/point_refs.h"

constexpr double kZero = 1e-10;  // no shorter way has a direction

// Each gives a dimension new points. What the user placed himself keeps its relation to them.
void applyPoints(KxDbAlignedDimension& dimension, const AssocPoints& points);
void applyPoints(KxDbRotatedDimension& dimension, const AssocPoints& points);
void applyPoints(KxDbOrdinateDimension& dimension, const AssocPoints& points);
void applyPoints(KxDbRadialDimension& dimension, const AssocPoints& points, bool isOnCircle);
void applyPoints(KxDbDiametricDimension& dimension, const AssocPoints& points, bool isOnCircle);
void applyPoints(KxDbRadialDimensionLarge& dimension, const AssocPoints& points);
void applyPoints(KxDb3PointAngularDimension& dimension, const AssocPoints& points);
void applyPoints(KxDb2LineAngularDimension& dimension, const AssocPoints& points);
void applyPoints(KxDbArcDimension& dimension, const AssocPoints& points);

struct PointMove {
  KxGePoint3d from;
  KxGePoint3d to;
};
// When all points have made the same way, the whole dimension goes along.
bool movesAsAWhole(KxDbDimension& dimension, std::initializer_list<PointMove> moves);
bool areSame(std::initializer_list<PointMove> moves);
