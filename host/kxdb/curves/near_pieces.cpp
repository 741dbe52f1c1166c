/*
 * Picks the pieces of a curve that may matter to a caller, by testing cheap boxes before building
 * the pieces. That saving applies to polylines; other curves hand over all their pieces untested.
 */
#include "host/kxdb/curves/near_pieces.h"

#include <cmath>

#include "host/kxdb/curves/bulge_piece.h"

namespace {

// An arc swells to the side by its height, and beyond half a circle by less than its diameter.
Box boxOfSegment(const BulgePoint& from, const KxGePoint3d& to) {
  Box box({from.point, to});
  const double bulge = std::abs(from.bulge);
  if (bulge <= kStraightBulge) return box;
  const double chord = from.point.distanceTo(to);
  // A chord of 2 with bulge 1 swells by 1, its radius; with bulge 2 the diameter 2.5 is taken. The
  // box grows along all axes, as the plane isn't looked at.
  const double swell = bulge <= 1 ? chord * bulge / 2 : chord * (1 + bulge * bulge) / (2 * bulge);
  box.least = box.least - KxGeVector3d{swell, swell, swell};
  box.most = box.most + KxGeVector3d{swell, swell, swell};
  return box;
}

}  // namespace

std::vector<NearPiece> piecesNear(const KxDbCurve& curve, const std::function<bool(const Box&)>& matters,
                                  ArcPlace place) {
  std::vector<NearPiece> near;
  if (!curve.isKindOf(KxDbPolyline::desc())) {
    for (const KxDbCurvePiece& piece : curve.pieces()) near.push_back({static_cast<int>(near.size()), piece});
    return near;
  }
  const PolylineParts parts(static_cast<const KxDbPolyline&>(curve));
  BulgePoint from = parts.segments() ? parts.vertex(0) : BulgePoint();
  for (int i = 0; i < parts.segments(); ++i) {
    const BulgePoint to = parts.vertex(i + 1);
    // The centre of a flat arc can lie far outside the arc's box, so it gets a test of its own.
    const bool hasCenter = place == ArcPlace::ArcAndCenter && std::abs(from.bulge) > kStraightBulge;
    if (matters(boxOfSegment(from, to.point)) || (hasCenter && matters(Box({parts.segment(i).origin}))))
      near.push_back({i, parts.segment(i)});
    from = to;
  }
  return near;
}

Box boxAround(const KxDbCurvePiece& piece) {
  if (!piece.isFinite()) return Box::everywhere();
  if (piece.isStraight()) return Box({piece.pointAt(piece.start), piece.pointAt(piece.end)});
  // The reach of an ellipse along an axis: u = (3, 0, 0) and v = (0, 2, 0) give 3 in x and 2 in y.
  const KxGeVector3d most{std::hypot(piece.u.x, piece.v.x), std::hypot(piece.u.y, piece.v.y),
                          std::hypot(piece.u.z, piece.v.z)};
  return Box({piece.origin - most, piece.origin + most});
}
