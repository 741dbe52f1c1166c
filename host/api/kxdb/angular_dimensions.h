/*
 * Declares three dimensions that share one pattern: a macro lists the points, a second passes that
 * list to KXDB_MEMBERS, and the class overrides how it measures, words the result, stretches and
 * adds its parts. The points are the stored input, and each class works its value out from them.
 * All three derive directly from KxDbDimension, so a cast from one to another fails even where
 * their points match.
 */
#pragma once

#include "kxdb/linear_dimensions.h"

// The arc dimension expands this list too, so a point added, renamed or moved here changes both
// classes.
#define KXDB_3_POINT_ANGULAR_DIMENSION_POINTS(F)  \
  F(KxGePoint3d, xLine1Point, setXLine1Point, {}) \
  F(KxGePoint3d, xLine2Point, setXLine2Point, {}) \
  F(KxGePoint3d, centerPoint, setCenterPoint, {}) \
  F(KxGePoint3d, arcPoint, setArcPoint, {})
// No entry uses OWN, but the lists given to KXDB_MEMBERS take both parameters.
#define KXDB_3_POINT_ANGULAR_DIMENSION_MEMBERS(F, OWN) KXDB_3_POINT_ANGULAR_DIMENSION_POINTS(F)

// Measures the angle at a centre, on the side where the dimension's arc goes through its point. That stays so
// when other points are stretched.
class KxDb3PointAngularDimension : public KxDbDimension {
  KXRX_DECLARE(KxDb3PointAngularDimension)
  KXDB_MEMBERS(KXDB_3_POINT_ANGULAR_DIMENSION_MEMBERS)
  KXDB_POINT_VISITING

 public:
  // With the line points at 0 and 90 degrees about the centre, an arc point at 45 degrees selects
  // the quarter turn, and one at 180 the other three quarters.
  double measurement() const override;
  KxString measurementText() const override;
  Kstx::ErrorStatus moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) override;

 private:
  void addParts(DimensionParts& parts) const override;
};

#define KXDB_2_LINE_ANGULAR_DIMENSION_POINTS(F)   \
  F(KxGePoint3d, xLine1Start, setXLine1Start, {}) \
  F(KxGePoint3d, xLine1End, setXLine1End, {})     \
  F(KxGePoint3d, xLine2Start, setXLine2Start, {}) \
  F(KxGePoint3d, xLine2End, setXLine2End, {})     \
  F(KxGePoint3d, arcPoint, setArcPoint, {})
#define KXDB_2_LINE_ANGULAR_DIMENSION_MEMBERS(F, OWN) KXDB_2_LINE_ANGULAR_DIMENSION_POINTS(F)

// The same between two lines, in that of the four angles in which the arc's point lies.
class KxDb2LineAngularDimension : public KxDbDimension {
  KXRX_DECLARE(KxDb2LineAngularDimension)
  KXDB_MEMBERS(KXDB_2_LINE_ANGULAR_DIMENSION_MEMBERS)
  KXDB_POINT_VISITING

 public:
  // Lines crossing at 60 degrees offer 60, 120, 60 and 120; moving only the arc's point can
  // therefore change the result.
  double measurement() const override;
  KxString measurementText() const override;
  Kstx::ErrorStatus moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) override;

 private:
  void addParts(DimensionParts& parts) const override;
};

// The shared points come first, and the leaders follow them.
#define KXDB_ARC_DIMENSION_POINTS(F)                \
  KXDB_3_POINT_ANGULAR_DIMENSION_POINTS(F)          \
  F(KxGePoint3d, leader1Point, setLeader1Point, {}) \
  F(KxGePoint3d, leader2Point, setLeader2Point, {})
#define KXDB_ARC_DIMENSION_MEMBERS(F, OWN) KXDB_ARC_DIMENSION_POINTS(F)

// Measures along an arc.
class KxDbArcDimension : public KxDbDimension {
  KXRX_DECLARE(KxDbArcDimension)
  KXDB_MEMBERS(KXDB_ARC_DIMENSION_MEMBERS)
  KXDB_POINT_VISITING

 public:
  // A length, where the classes above give an angle.
  double measurement() const override;
  KxString measurementText() const override;
  Kstx::ErrorStatus moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) override;

 private:
  void addParts(DimensionParts& parts) const override;
};
