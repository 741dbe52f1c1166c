#pragma once

#include "kxdb/dimension.h"

#define KXDB_POINT_VISITING \
 protected:                 \
  void visitPoints(const VisitPoint& visit) override;

#define KXDB_ALIGNED_DIMENSION_POINTS(F)          \
  F(KxGePoint3d, xLine1Point, setXLine1Point, {}) \
  F(KxGePoint3d, xLine2Point, setXLine2Point, {}) \
  F(KxGePoint3d, dimLinePoint, setDimLinePoint, {})
#define KXDB_ALIGNED_DIMENSION_MEMBERS(F, OWN) KXDB_ALIGNED_DIMENSION_POINTS(F)

// Measures the distance of two points. Its line goes through a point of its own.
class KxDbAlignedDimension : public KxDbDimension {
  KXRX_DECLARE(KxDbAlignedDimension)
  KXDB_MEMBERS(KXDB_ALIGNED_DIMENSION_MEMBERS)
  KXDB_POINT_VISITING

 public:
  double measurement() const override;
  // The dimension line keeps its distance unless it is moved itself.
  Kstx::ErrorStatus moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) override;

 private:
  KxGeVector3d aside() const;
  void addParts(DimensionParts& parts) const override;
};

#define KXDB_ROTATED_DIMENSION_MEMBERS(F, OWN) \
  KXDB_ALIGNED_DIMENSION_POINTS(F)             \
  F(double, rotation, setRotation, 0)

// The same in a direction of its own, by its angle in the dimension's plane.
class KxDbRotatedDimension : public KxDbDimension {
  KXRX_DECLARE(KxDbRotatedDimension)
  KXDB_MEMBERS(KXDB_ROTATED_DIMENSION_MEMBERS)
  KXDB_POINT_VISITING

 public:
  double measurement() const override;
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;

 private:
  KxGeVector3d direction() const;
  void addParts(DimensionParts& parts) const override;
};

#define KXDB_ORDINATE_DIMENSION_POINTS(F)             \
  F(KxGePoint3d, origin, setOrigin, {})               \
  F(KxGePoint3d, definingPoint, setDefiningPoint, {}) \
  F(KxGePoint3d, leaderEndPoint, setLeaderEndPoint, {})
#define KXDB_ORDINATE_DIMENSION_MEMBERS(F, OWN) \
  KXDB_ORDINATE_DIMENSION_POINTS(F)             \
  F(bool, isUsingXAxis, setUsingXAxis, true)    \
  F(double, rotation, setRotation, 0)

// Measures how far a point lies from an origin, along one axis of a coordinate system that may be turned.
class KxDbOrdinateDimension : public KxDbDimension {
  KXRX_DECLARE(KxDbOrdinateDimension)
  KXDB_MEMBERS(KXDB_ORDINATE_DIMENSION_MEMBERS)
  KXDB_POINT_VISITING

 public:
  double measurement() const override;
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;

 private:
  void addParts(DimensionParts& parts) const override;
};
