#pragma once

#include "kxbase/geometry.h"
#include "kxdb/entity.h"

class KxDbCurve : public KxDbEntity {
  KXRX_DECLARE(KxDbCurve)
};

#define KXDB_LINE_MEMBERS(F, OWN)               \
  F(KxGePoint3d, startPoint, setStartPoint, {}) \
  F(KxGePoint3d, endPoint, setEndPoint, {})

class KxDbLine : public KxDbCurve {
  KXRX_DECLARE(KxDbLine)
  KXDB_MEMBERS(KXDB_LINE_MEMBERS)

 public:
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};

#define KXDB_CIRCLE_MEMBERS(F, OWN)     \
  F(KxGePoint3d, center, setCenter, {}) \
  F(double, radius, setRadius, 1)       \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis)

class KxDbCircle : public KxDbCurve {
  KXRX_DECLARE(KxDbCircle)
  KXDB_MEMBERS(KXDB_CIRCLE_MEMBERS)

 public:
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};
