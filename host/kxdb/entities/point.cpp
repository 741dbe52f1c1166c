/*
 * Moves, lists and draws a point entity, which is a position with a normal.
 */
#include "kxdb/point.h"

#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "kxgi/draw.h"

KXDB_DEFINE(KxDbPoint, KxDbEntity, L"POINT", KXDB_POINT_MEMBERS)

Kstx::ErrorStatus KxDbPoint::transformBy(const KxGeMatrix3d& transform) {
  // A scaling transform changes the normal's length, so it is brought back to one.
  setNormal((transform * normal()).normal());
  return setPosition(transform * position());
}

void KxDbPoint::list() const {
  KxDbEntity::list();
  listPoint(L"at point", position());
}

bool KxDbPoint::subWorldDraw(KxGiWorldDraw* draw) {
  const KxGePoint3d at = position();
  // A polyline with a single vertex stands for the point.
  draw->geometry().polyline(1, &at);
  return true;
}
