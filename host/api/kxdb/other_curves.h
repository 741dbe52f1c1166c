#pragma once

#include "kxdb/curves.h"

#define KXDB_SPLINE_MEMBERS(F, OWN)                                                \
  F(KxArray<KxGePoint3d>, controlPoints, setControlPoints, KxArray<KxGePoint3d>()) \
  F(bool, isThroughPoints, setThroughPoints, false)

// Starts at its first control point, ends at the last and bends smoothly towards those between, or goes
// through them.
class KxDbSpline : public KxDbCurve {
  KXRX_DECLARE(KxDbSpline)
  KXDB_MEMBERS(KXDB_SPLINE_MEMBERS)

 public:
  KxArray<KxDbCurvePiece> pieces() const override;
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  KxArray<KxGePoint3d> getStretchPoints() const override { return controlPoints(); }
  Kstx::ErrorStatus moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) override;
  void list() const override;
};

#define KXDB_ENDLESS_MEMBERS(F, OWN)          \
  F(KxGePoint3d, basePoint, setBasePoint, {}) \
  F(KxGeVector3d, unitDir, setUnitDir, KxGeVector3d::kXAxis)

// A line without an end; an infinite line has no start either.
class KxDbRay : public KxDbCurve {
  KXRX_DECLARE(KxDbRay)
  KXDB_MEMBERS(KXDB_ENDLESS_MEMBERS)

 public:
  KxArray<KxDbCurvePiece> pieces() const override;
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;
};

class KxDbXline : public KxDbCurve {
  KXRX_DECLARE(KxDbXline)
  KXDB_MEMBERS(KXDB_ENDLESS_MEMBERS)

 public:
  KxArray<KxDbCurvePiece> pieces() const override;
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;
};

class KxDbHelix : public KxDbSpline {
  KXRX_DECLARE(KxDbHelix)
};

#define KXDB_SHAPE_MEMBERS(F, OWN)              \
  F(KxGePoint3d, position, setPosition, {})     \
  F(KxString, name, setName, {})                \
  F(KxDbHardPointerId, styleId, setStyleId, {}) \
  F(double, thickness, setThickness, 0)

// A picture that a shape file names.
class KxDbShape : public KxDbEntity {
  KXRX_DECLARE(KxDbShape)
  KXDB_MEMBERS(KXDB_SHAPE_MEMBERS)

 public:
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
};
