/*
 * Moves, draws and lists a circle kept as center, radius and normal, and hands it to code for
 * curves as one round piece of a full turn.
 */
#include "kxdb/curves.h"

#include "host/kxdb/curves/round_piece.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "kxcore/print.h"
#include "kxgi/draw.h"

KXDB_DEFINE(KxDbCircle, KxDbCurve, L"CIRCLE", KXDB_CIRCLE_MEMBERS)

Kstx::ErrorStatus KxDbCircle::transformBy(const KxGeMatrix3d& transform) {
  // Uneven scaling would make an ellipse, which one radius can't describe, so it is refused before
  // anything is set.
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  setRadius(radius() * transform.scale());
  setNormal((transform * normal()).normal());
  return setCenter(transform * center());
}

KxArray<KxDbCurvePiece> KxDbCircle::pieces() const {
  return {roundPiece(center(), radius(), normal(), 0, kFullTurn)};
}

bool KxDbCircle::subWorldDraw(KxGiWorldDraw* draw) {
  draw->geometry().circle(center(), radius(), normal());
  return true;
}

void KxDbCircle::list() const {
  KxDbCurve::list();
  listPoint(L"center point", center());
  kxutPrintf(L"  radius %s\n", shownLength(radius()));
}
