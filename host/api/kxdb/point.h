/*
 * Declares a point entity that stores a position, a normal and a thickness, and overrides how it
 * is transformed, listed and drawn. The normal starts as the Z axis.
 */
#pragma once

#include "kxbase/geometry.h"
#include "kxdb/entity.h"

#define KXDB_POINT_MEMBERS(F, OWN)                         \
  F(KxGePoint3d, position, setPosition, {})                \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis) \
  F(double, thickness, setThickness, 0)

class KxDbPoint : public KxDbEntity {
  KXRX_DECLARE(KxDbPoint)
  KXDB_MEMBERS(KXDB_POINT_MEMBERS)

 public:
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};
