#pragma once

#include <memory>

#include "kxbase/geometry.h"
#include "kxdb/entity.h"

class KxGeCurve3d;

// A stretch of a curve between two parameters: a straight one, or one that turns about its origin from u
// towards v.
struct KxDbCurvePiece {
  double start = 0;
  double end = 0;
  double base = 0;  // the parameter that lies at the origin, or in the direction of u from it
  KxGePoint3d origin = {};
  KxGeVector3d u = {};
  KxGeVector3d v = {};
  double turn = 0;  // the angle for each unit of the parameter; 0 when straight

  bool isStraight() const { return turn == 0; }
  bool isFinite() const { return std::isfinite(start) && std::isfinite(end); }
  KxGePoint3d pointAt(double param) const;
  // Of the point where the piece comes closest; exact for points on it.
  double paramNear(const KxGePoint3d& point) const;
  double lengthBetween(double from, double to) const;
  KxDbCurvePiece transformed(const KxGeMatrix3d& transform) const;
};

class KxDbCurve : public KxDbEntity {
  KXRX_DECLARE(KxDbCurve)

 public:
  // A line, an arc, a circle, an ellipse or a polyline; null for a composite curve that isn't flat.
  static std::unique_ptr<KxDbCurve> createFromKxGeCurve(const KxGeCurve3d& curve);

  // All of it from its start to its end; none for a curve of which only the class is known.
  virtual KxArray<KxDbCurvePiece> pieces() const { return KxArray<KxDbCurvePiece>(); }

  Kstx::ErrorStatus getStartParam(double& param) const;
  Kstx::ErrorStatus getEndParam(double& param) const;
  Kstx::ErrorStatus getStartPoint(KxGePoint3d& point) const;
  Kstx::ErrorStatus getEndPoint(KxGePoint3d& point) const;
  Kstx::ErrorStatus getPointAtParam(double param, KxGePoint3d& point) const;
  // Fails for a point off the curve.
  Kstx::ErrorStatus getParamAtPoint(const KxGePoint3d& point, double& param) const;
  // Along the curve from its start; fails for one that has no start or no end.
  Kstx::ErrorStatus getDistAtParam(double param, double& distance) const;
  bool isClosed() const;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
  void subViewportDraw(KxGiViewportDraw* draw) override;
};

#define KXDB_LINE_MEMBERS(F, OWN)               \
  F(KxGePoint3d, startPoint, setStartPoint, {}) \
  F(KxGePoint3d, endPoint, setEndPoint, {})     \
  F(double, thickness, setThickness, 0)

// Its parameter is the distance from its start.
class KxDbLine : public KxDbCurve {
  KXRX_DECLARE(KxDbLine)
  KXDB_MEMBERS(KXDB_LINE_MEMBERS)

 public:
  KxArray<KxDbCurvePiece> pieces() const override;
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  KxArray<KxGePoint3d> getStretchPoints() const override;
  Kstx::ErrorStatus moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};

#define KXDB_CIRCLE_MEMBERS(F, OWN)                        \
  F(KxGePoint3d, center, setCenter, {})                    \
  F(double, radius, setRadius, 1)                          \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis) \
  F(double, thickness, setThickness, 0)

// Its parameter is the angle from the x axis that its plane has by itself.
class KxDbCircle : public KxDbCurve {
  KXRX_DECLARE(KxDbCircle)
  KXDB_MEMBERS(KXDB_CIRCLE_MEMBERS)

 public:
  KxArray<KxDbCurvePiece> pieces() const override;
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};
