#include "kxdb/solid.h"

#include "host/kxdb/member_walk.h"
#include "kxdb/hatch.h"
#include "kxgi/draw.h"

KXDB_DEFINE(KxDbSolid, KxDbEntity, L"SOLID", KXDB_SOLID_MEMBERS)
KXRX_DEFINE(KxDbHatch, KxDbSolid, L"HATCH")

Kstx::ErrorStatus KxDbSolid::transformBy(const KxGeMatrix3d& transform) {
  KxArray<KxGePoint3d> corners = points();
  for (KxGePoint3d& corner : corners) corner = transform * corner;
  return setPoints(corners);
}

bool KxDbSolid::subWorldDraw(KxGiWorldDraw* draw) {
  const KxArray<KxGePoint3d> corners = points();
  draw->subEntityTraits().setFillType(kKxGiFillAlways);
  draw->geometry().polygon(corners.length(), corners.asArrayPtr());
  return true;
}
