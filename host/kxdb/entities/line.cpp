/*
 * Works from the two end points alone: the curve piece, the stretch points, the drawn polyline and
 * the listed length are all derived from them on request.
 */
#include "kxdb/curves.h"

#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "kxcore/print.h"
#include "kxgi/draw.h"

KXDB_DEFINE(KxDbLine, KxDbCurve, L"LINE", KXDB_LINE_MEMBERS)

Kstx::ErrorStatus KxDbLine::transformBy(const KxGeMatrix3d& transform) {
  setEndPoint(transform * endPoint());
  return setStartPoint(transform * startPoint());
}

KxArray<KxDbCurvePiece> KxDbLine::pieces() const {
  const KxGeVector3d way = endPoint() - startPoint();
  // Since u has length one and end is the whole length, the parameter is a distance from the start
  // point: a line of length 5 runs to parameter 5.
  return {{.end = way.length(), .origin = startPoint(), .u = way.normal()}};
}

KxArray<KxGePoint3d> KxDbLine::getStretchPoints() const { return {startPoint(), endPoint()}; }

// The indices are places in what getStretchPoints returns, so 0 moves the start and 1 the end.
Kstx::ErrorStatus KxDbLine::moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) {
  if (indices.contains(0)) setStartPoint(startPoint() + offset);
  return indices.contains(1) ? setEndPoint(endPoint() + offset) : Kstx::eOk;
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
