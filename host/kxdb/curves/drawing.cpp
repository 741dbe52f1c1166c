/*
 * Draws curves as lines between points. Curves with ends are drawn once for all views; if a piece
 * has no end, that drawing returns false, and the curve is cut to fit each view instead. The
 * number of lines depends on the angle alone, not on the size.
 */
#include <vector>

#include "host/kxdb/curves/near_pieces.h"
#include "host/kxdb/curves/round_piece.h"
#include "kxgi/draw.h"

namespace {

constexpr double kLongestStep = kFullTurn / 64;

void addPoints(const KxDbCurvePiece& piece, std::vector<KxGePoint3d>& points) {
  const int steps = linesOf(piece);
  // Later pieces leave out their first point, which is the last one of the piece before; this
  // expects pieces that join.
  for (int i = points.empty() ? 0 : 1; i <= steps; ++i)
    points.push_back(piece.pointAt(piece.start + (piece.end - piece.start) * i / steps));
}

}  // namespace

int linesOf(const KxDbCurvePiece& piece) {
  // A quarter turn is 16 steps of 5.625 degrees; even a tiny arc gets one line.
  const double angle = std::abs(piece.turn) * (piece.end - piece.start);
  return piece.isStraight() ? 1 : std::max(1, static_cast<int>(std::ceil(angle / kLongestStep)));
}

double swellOf(const KxDbCurvePiece& piece) {
  // An upper bound for how far the curve stands off its lines. For a circle of radius 100 it is
  // about 0.17, as both directions count.
  return piece.isStraight()
             ? 0
             : std::hypot(piece.u.length(), piece.v.length()) * (1 - std::cos(kLongestStep / 2));
}

std::vector<KxGePoint3d> drawnPoints(const KxDbCurvePiece& piece) {
  std::vector<KxGePoint3d> points;
  addPoints(piece, points);
  return points;
}

bool KxDbCurve::subWorldDraw(KxGiWorldDraw* draw) {
  std::vector<KxGePoint3d> points;
  for (const KxDbCurvePiece& piece : pieces()) {
    // Nothing has been drawn at this point, since the points are handed over after the loop.
    if (!piece.isFinite()) return false;
    addPoints(piece, points);
  }
  if (!points.empty()) draw->geometry().polyline(static_cast<int>(points.size()), points.data());
  return true;
}

// Lines without an end cross the whole view. What measures drawings has no view, and doesn't see them.
void KxDbCurve::subViewportDraw(KxGiViewportDraw* draw) {
  const KxGePoint3d middle = draw->eyeToWorldTransform() * KxGePoint3d();
  if (draw->pixelsInUnitSquare(middle).x == 0) return;
  KxGePoint2d low, high;
  draw->getViewportCorners(low, high);
  // Twice the diagonal of the view, to either side of the place nearest its middle. The limits of
  // the piece still hold, so a ray doesn't go back beyond its start.
  const double reach = 2 * std::hypot(high.x - low.x, high.y - low.y);
  for (const KxDbCurvePiece& piece : pieces()) {
    const double near = piece.paramNear(middle);
    const KxGePoint3d ends[] = {piece.pointAt(std::max(piece.start, near - reach)),
                                piece.pointAt(std::min(piece.end, near + reach))};
    draw->geometry().polyline(2, ends);
  }
}
