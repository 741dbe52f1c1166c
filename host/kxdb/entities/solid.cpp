/*
 * Moves, lists and draws a solid by its corner points, which are read and set as one array.
 */
#include "kxdb/solid.h"

#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/settings.h"
#include "kxgi/draw.h"

KXDB_DEFINE(KxDbSolid, KxDbEntity, L"SOLID", KXDB_SOLID_MEMBERS)

Kstx::ErrorStatus KxDbSolid::transformBy(const KxGeMatrix3d& transform) {
  KxArray<KxGePoint3d> corners = points();
  for (KxGePoint3d& corner : corners) corner = transform * corner;
  return setPoints(corners);
}

void KxDbSolid::list() const {
  KxDbEntity::list();
  for (const KxGePoint3d& corner : points()) listPoint(L"at point", corner);
}

bool KxDbSolid::subWorldDraw(KxGiWorldDraw* draw) {
  const KxArray<KxGePoint3d> corners = points();
  // With FILLMODE at 0 in the drawing the polygon is drawn without filling; any other number fills
  // it.
  const bool isFilled = integerSetting(L"FILLMODE", database()) != 0;
  draw->subEntityTraits().setFillType(isFilled ? kKxGiFillAlways : kKxGiFillNever);
  draw->geometry().polygon(corners.length(), corners.asArrayPtr());
  return true;
}
