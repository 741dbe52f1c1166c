#pragma once

#include "kxdb/curves.h"

#define KXDB_ARC_MEMBERS(F, OWN)                           \
  F(KxGePoint3d, center, setCenter, {})                    \
  F(double, radius, setRadius, 1)                          \
  F(double, startAngle, setStartAngle, 0)                  \
  F(double, endAngle, setEndAngle, 1)                      \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis) \
  F(double, thickness, setThickness, 0)

// Goes against the clock, seen from where its normal points. Its parameter is the angle, as with a circle.
class KxDbArc : public KxDbCurve {
  KXRX_DECLARE(KxDbArc)
  KXDB_MEMBERS(KXDB_ARC_MEMBERS)

 public:
  KxArray<KxDbCurvePiece> pieces() const override;
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  KxArray<KxGePoint3d> getStretchPoints() const override;
  // Keeps the angle that the arc spans.
  Kstx::ErrorStatus moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) override;
  void list() const override;

  // Above 0.
  double totalAngle() const;
};
