/*
 * Declares a filled entity that keeps its corners in an array and overrides its transformation,
 * listing and drawing. The array starts empty, so check its length before indexing.
 */
#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxdb/entity.h"

#define KXDB_SOLID_MEMBERS(F, OWN)                                   \
  F(KxArray<KxGePoint3d>, points, setPoints, KxArray<KxGePoint3d>()) \
  F(double, thickness, setThickness, 0)

// A filled area with straight edges.
class KxDbSolid : public KxDbEntity {
  KXRX_DECLARE(KxDbSolid)
  KXDB_MEMBERS(KXDB_SOLID_MEMBERS)

 public:
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};
