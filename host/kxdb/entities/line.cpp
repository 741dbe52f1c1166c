#include "kxdb/curves.h"

#include "host/kxdb/entities/listing.h"
#include "host/kxdb/member_walk.h"
#include "kxcore/print.h"
#include "kxgi/draw.h"

KXDB_DEFINE(KxDbLine, KxDbCurve, L"LINE", KXDB_LINE_MEMBERS)

Kstx::ErrorStatus KxDbLine::transformBy(const KxGeMatrix3d& transform) {
  setEndPoint(transform * endPoint());
  return setStartPoint(transform * startPoint());
}

bool KxDbLine::subWorldDraw(KxGiWorldDraw* draw) {
  const KxGePoint3d ends[] = {startPoint(), endPoint()};
  draw->geometry().polyline(2, ends);
  return true;
}

void KxDbLine::list() const {
  KxDbCurve::list();
  listPoint(L"from point", startPoint());
  listPoint(L"to point", endPoint());
  kxutPrintf(L"  Length %s\n", shownLength(startPoint().distanceTo(endPoint())));
}
