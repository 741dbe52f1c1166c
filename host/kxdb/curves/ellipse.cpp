/*
 * Keeps an ellipse as centre, normal, longest axis, ratio and two angles. It becomes a piece with
 * two directions for other code, and setShape turns such a piece back into members. A transform
 * goes through both, so uneven scaling works as well.
 */
#include "kxdb/ellipse.h"

#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "kxcore/print.h"

KXDB_DEFINE(KxDbEllipse, KxDbCurve, L"ELLIPSE", KXDB_ELLIPSE_MEMBERS)

// The piece may be given by any two directions; the longest one becomes the axis.
Kstx::ErrorStatus KxDbEllipse::setShape(const KxDbCurvePiece& piece) {
  const KxGeVector3d up = piece.u.crossProduct(piece.v);
  // A line, or two parallel directions, span no plane. This is checked before any member changes.
  if (piece.isStraight() || up.isZeroLength()) return Kstx::eInvalidInput;
  const double uu = piece.u.dotProduct(piece.u), vv = piece.v.dotProduct(piece.v);
  // The angle at which the curve is farthest from its centre. With u = (1,0) and v = (0,2) it is
  // 90 degrees: v becomes the major axis and the ratio is 1/2.
  const double axis = std::atan2(2 * piece.u.dotProduct(piece.v), uu - vv) / 2;
  const KxGeVector3d major = piece.u * std::cos(axis) + piece.v * std::sin(axis);
  const KxGeVector3d minor = piece.v * std::cos(axis) - piece.u * std::sin(axis);
  setCenter(piece.origin);
  setNormal(up.normal());
  setMajorAxis(major);
  setRadiusRatio(minor.length() / major.length());
  // Angles now count from the new axis, so its angle is taken off and the ends stay where they
  // were.
  setStartAngle(piece.turn * (piece.start - piece.base) - axis);
  return setEndAngle(piece.turn * (piece.end - piece.base) - axis);
}

KxArray<KxDbCurvePiece> KxDbEllipse::pieces() const {
  return {{.start = startAngle(),
           .end = endAngle(),
           .origin = center(),
           .u = majorAxis(),
           .v = normal().crossProduct(majorAxis()) * radiusRatio(),
           .turn = 1}};
}

Kstx::ErrorStatus KxDbEllipse::transformBy(const KxGeMatrix3d& transform) {
  return setShape(pieces()[0].transformed(transform));
}

void KxDbEllipse::list() const {
  KxDbCurve::list();
  listPoint(L"center point", center());
  listVector(L"major axis", majorAxis());
  kxutPrintf(L"  radius ratio %s\n", shownLength(radiusRatio()));
  if (!isClosed()) listEnds(pieces()[0]);
}
