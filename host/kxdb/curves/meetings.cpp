/*
 * Finds the points where two pieces meet, in two stages. First a routine chosen by the shapes of
 * the pieces collects candidates on the endless lines and whole ellipses that carry them. Then
 * each candidate is kept if it lies on both pieces, each lengthened as its reach allows. The
 * routines may therefore return points outside a piece, and rely on that last test to drop them.
 */
#include <limits>

#include "host/kxdb/curves/geometry_of.h"
#include "host/kxdb/curves/nearness.h"
#include "host/kxdb/curves/round_piece.h"
#include "kxbase/lines.h"

namespace {

constexpr double kParallel = 1e-10;

KxDbCurvePiece reaching(KxDbCurvePiece piece, Reach reach) {
  if (piece.isStraight()) {
    if (reach.beforeStart) piece.start = -std::numeric_limits<double>::infinity();
    if (reach.beyondEnd) piece.end = std::numeric_limits<double>::infinity();
  } else if (reach.beforeStart || reach.beyondEnd) {
    // Either flag opens the whole round. Half a circle with a turn of pi per unit then spans 2
    // units from its start.
    piece.end = piece.start + kFullTurn / std::abs(piece.turn);
  }
  return piece;
}

// The plane of a round piece, in which the piece is the circle of radius 1.
struct RoundPlane {
  // Mapping u and v to the x and y axes makes an ellipse a unit circle too, so the routines below
  // need no case of their own for it.
  explicit RoundPlane(const KxDbCurvePiece& piece)
      : normal(piece.u.crossProduct(piece.v).normal()),
        toWorld(KxGeMatrix3d::alignment(piece.origin, piece.u, piece.v, normal)),
        fromWorld(toWorld.inverse()) {}

  // The order of these three matters: members are initialized as declared, and each one uses the
  // one before.
  KxGeVector3d normal;
  KxGeMatrix3d toWorld;
  KxGeMatrix3d fromWorld;
};

void meetStraight(const KxDbCurvePiece& a, const KxDbCurvePiece& b, std::vector<KxGePoint3d>& found) {
  KxGePoint3d meeting;
  if (KxGeLine3d{a.origin, a.u}.intersectWith({b.origin, b.u}, meeting, {1e-9, kParallel}))
    found.push_back(meeting);
}

void meetRound(const KxDbCurvePiece& line, const KxDbCurvePiece& round, std::vector<KxGePoint3d>& found) {
  const RoundPlane plane(round);
  const KxGePoint3d at = plane.fromWorld * line.origin;
  const KxGeVector3d way = plane.fromWorld * line.u;
  // A line that isn't parallel to the plane pierces it once, where z becomes 0. Whether that point
  // is on the curve is left to the final test.
  if (std::abs(way.z) > kParallel * line.u.length()) {
    found.push_back(line.origin + line.u * (-at.z / way.z));
    return;
  }
  const double a = way.x * way.x + way.y * way.y, b = at.x * way.x + at.y * way.y,
               c = at.x * at.x + at.y * at.y - 1;
  // Solves a t² + 2 b t + c = 0, with b as half the usual factor. A line at height y = 0.6 along x
  // gives a = 1, b = 0, c = -0.64 and so t = -0.8 and 0.8. A root just below 0 counts as touching.
  const double root = b * b - a * c;
  if (a == 0 || root < -1e-12 * a) return;
  const double half = std::sqrt(std::max(root, 0.0));
  found.push_back(line.origin + line.u * ((-b - half) / a));
  if (half > 0) found.push_back(line.origin + line.u * ((-b + half) / a));
}

// Along one piece, the sign of the distance from the other tells where they cross.
void meetInPlane(const KxDbCurvePiece& a, const RoundPlane& plane, std::vector<KxGePoint3d>& found) {
  constexpr int kSteps = 360;
  const auto at = [&](double angle) { return a.origin + a.u * std::cos(angle) + a.v * std::sin(angle); };
  const auto outside = [&](double angle) {
    const KxGePoint3d point = plane.fromWorld * at(angle);
    return point.x * point.x + point.y * point.y - 1;
  };
  // Each step covers one degree. Where its two ends lie on different sides of the circle, 60
  // halvings narrow the crossing down to the precision of a double.
  for (int i = 0; i < kSteps; ++i) {
    double low = kFullTurn * i / kSteps, high = kFullTurn * (i + 1) / kSteps;
    const bool startsOutside = outside(low) > 0;
    if (startsOutside == (outside(high) > 0)) continue;
    for (int step = 0; step < 60; ++step) {
      const double middle = (low + high) / 2;
      (startsOutside == (outside(middle) > 0) ? low : high) = middle;
    }
    found.push_back(at((low + high) / 2));
  }
}

void meetBothRound(const KxDbCurvePiece& a, const KxDbCurvePiece& b, std::vector<KxGePoint3d>& found) {
  const RoundPlane plane(b);
  const double at = (plane.fromWorld * a.origin).z, u = (plane.fromWorld * a.u).z,
               v = (plane.fromWorld * a.v).z;
  const double reach = std::hypot(u, v);
  // The height of a's points over b's plane hardly changes here, so the planes are parallel, and
  // the curves can meet just if both lie in the same one.
  if (reach <= kParallel * a.u.length()) {
    if (std::abs(at) <= nearness(a.origin)) meetInPlane(a, plane, found);
    return;
  }
  if (std::abs(at) > reach) return;
  for (const double side : {-1, 1}) {
    // The height over b's plane is at + reach * cos(angle - atan2(v, u)), which is 0 at two
    // angles. With at = 0.5, u = 1 and v = 0 they are -120 and 120 degrees.
    const double angle = std::atan2(v, u) + side * std::acos(-at / reach);
    found.push_back(a.origin + a.u * std::cos(angle) + a.v * std::sin(angle));
  }
}

}  // namespace

std::vector<KxGePoint3d> meetings(const KxDbCurvePiece& a, Reach ofA, const KxDbCurvePiece& b, Reach ofB) {
  std::vector<KxGePoint3d> found;
  if (a.isStraight() && b.isStraight())
    meetStraight(a, b, found);
  else if (a.isStraight())
    meetRound(a, b, found);
  else if (b.isStraight())
    meetRound(b, a, found);
  else
    meetBothRound(a, b, found);
  const KxDbCurvePiece wholeA = reaching(a, ofA), wholeB = reaching(b, ofB);
  std::erase_if(found,
                [&](const KxGePoint3d& point) { return !isOn(wholeA, point) || !isOn(wholeB, point); });
  return found;
}
