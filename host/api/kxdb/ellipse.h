#pragma once

#include "kxdb/curves.h"

#define KXDB_ELLIPSE_MEMBERS(F, OWN)                             \
  F(KxGePoint3d, center, setCenter, {})                          \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis)       \
  F(KxGeVector3d, majorAxis, setMajorAxis, KxGeVector3d::kXAxis) \
  F(double, radiusRatio, setRadiusRatio, 1)                      \
  F(double, startAngle, setStartAngle, 0)                        \
  F(double, endAngle, setEndAngle, 6.283185307179586)

// The major axis goes from the centre to the curve, where the parameter is 0.
class KxDbEllipse : public KxDbCurve {
  KXRX_DECLARE(KxDbEllipse)
  KXDB_MEMBERS(KXDB_ELLIPSE_MEMBERS)

 public:
  // Takes the shape of a piece of a curve that turns.
  Kstx::ErrorStatus setShape(const KxDbCurvePiece& piece);

  KxArray<KxDbCurvePiece> pieces() const override;
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;
};
