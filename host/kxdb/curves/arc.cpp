/*
 * Keeps an arc as centre, radius, normal and two angles, and shows it to other code as one round
 * piece. Points, ends and listing come from that piece. Changes go the other way: they work out
 * new angles from moved points and hold on to the swept angle.
 */
#include "kxdb/arc.h"

#include "host/kxdb/curves/round_piece.h"
#include "host/kxdb/entities/facing.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "kxbase/lines.h"
#include "kxcore/print.h"

KXDB_DEFINE(KxDbArc, KxDbCurve, L"ARC", KXDB_ARC_MEMBERS)

double KxDbArc::totalAngle() const { return turnBetween(startAngle(), endAngle()); }

KxArray<KxDbCurvePiece> KxDbArc::pieces() const {
  // The end is counted on from the start, because the stored end angle is reduced to one turn and
  // may be the smaller of the two.
  return {roundPiece(center(), radius(), normal(), startAngle(), startAngle() + totalAngle())};
}

Kstx::ErrorStatus KxDbArc::transformBy(const KxGeMatrix3d& transform) {
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  // The sweep and the direction to the start are taken before any setter runs, since both depend
  // on the old members. The centre is set last for the same reason.
  const double turn = totalAngle();
  const KxGeVector3d toStart = transform * pieces()[0].pointAt(startAngle()) - transform * center();
  const KxGeVector3d facing = transformedNormal(transform, normal());
  double start = angleInPlane(toStart, facing);
  if (start < 0) start += kFullTurn;
  setNormal(facing);
  setStartAngle(start);
  // A start at 300 degrees with a sweep of 90 ends at 30, not 390.
  setEndAngle(std::fmod(start + turn, kFullTurn));
  setRadius(radius() * transform.scale());
  return setCenter(transform * center());
}

KxArray<KxGePoint3d> KxDbArc::getStretchPoints() const {
  const KxDbCurvePiece piece = pieces()[0];
  return {piece.pointAt(piece.start), piece.pointAt(piece.end)};
}

Kstx::ErrorStatus KxDbArc::moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) {
  if (indices.isEmpty()) return Kstx::eOk;
  const KxGeMatrix3d plane = KxGeMatrix3d::planeToWorld(normal()), toPlane = plane.inverse();
  KxArray<KxGePoint3d> ends = getStretchPoints();
  // Index 0 is the start and 1 the end, in the order of getStretchPoints().
  for (const int i : indices) ends[i] = ends[i] + offset;
  const KxGePoint3d from = toPlane * ends[0], to = toPlane * ends[1];
  // Ends that coincide in the plane of the arc define no circle; nothing has been changed yet.
  if (std::hypot(to.x - from.x, to.y - from.y) <= KxGeContext::gTol.equalPoint) return Kstx::eInvalidInput;
  // A bulge is the tangent of a quarter of the swept angle, 1 for a half circle. The sweep stays
  // as it was, and radius and centre follow the new ends.
  const KxGeCircArc arc = KxGeCircArc::ofBulge({from.x, from.y}, {to.x, to.y}, std::tan(totalAngle() / 4));
  setRadius(arc.radius);
  setStartAngle(arc.startAngle);
  setEndAngle(std::fmod(arc.endAngle, kFullTurn));
  return setCenter(plane * KxGePoint3d{arc.center.x, arc.center.y, from.z});
}

void KxDbArc::list() const {
  KxDbCurve::list();
  listPoint(L"center point", center());
  kxutPrintf(L"  radius %s\n", shownLength(radius()));
  listEnds(pieces()[0]);
}
