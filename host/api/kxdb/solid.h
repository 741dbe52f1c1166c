#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxdb/entity.h"

#define KXDB_SOLID_FIELDS(F, OWN) F(KxArray<KxGePoint3d>, points, setPoints, KxArray<KxGePoint3d>())

// A filled area with straight edges.
class KxDbSolid : public KxDbEntity {
  KXRX_DECLARE(KxDbSolid)
  KXDB_FIELDS(KXDB_SOLID_FIELDS)

 public:
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};
