/*
 * Answers questions about points, parameters and lengths, first for one piece and then for a whole
 * curve. A piece is either a line or an ellipse spanned by u and v. The curve methods ask pieces()
 * for the list and walk it in order, so they suit any curve whose pieces have rising parameter
 * ranges that join. Results are written through references and count just when the status is eOk.
 */
#include "kxdb/curves.h"

#include <limits>

#include "host/kxdb/curves/nearness.h"
#include "host/kxdb/curves/round_piece.h"

namespace {

// Of a point in the plane of u and v.
KxGePoint2d inAxes(const KxGeVector3d& point, const KxGeVector3d& u, const KxGeVector3d& v) {
  // Solves point = x * u + y * v, also where u and v aren't perpendicular. With u = (2, 0, 0), v =
  // (0, 1, 0) and point (1, 1, 0), x is 2/4 = 0.5 and y is 4/4 = 1. The determinant is 0 when u
  // and v span no plane.
  const double uu = u.dotProduct(u), uv = u.dotProduct(v), vv = v.dotProduct(v), det = uu * vv - uv * uv;
  if (det == 0) return {};
  const double pu = point.dotProduct(u), pv = point.dotProduct(v);
  return {(pu * vv - pv * uv) / det, (pv * uu - pu * uv) / det};
}

}  // namespace

KxGePoint3d KxDbCurvePiece::pointAt(double param) const {
  const double way = param - base;
  return isStraight() ? origin + u * way : origin + u * std::cos(turn * way) + v * std::sin(turn * way);
}

double KxDbCurvePiece::paramNear(const KxGePoint3d& point) const {
  if (isStraight()) {
    const double square = u.dotProduct(u);
    // A line without length has no direction to project on, so its start is the answer.
    return square == 0 ? start : std::clamp(base + (point - origin).dotProduct(u) / square, start, end);
  }
  const KxGePoint2d at = inAxes(point - origin, u, v);
  const double period = kFullTurn / std::abs(turn), middle = (start + end) / 2;
  double param = base + std::atan2(at.y, at.x) / turn;
  // atan2 knows the angle up to full turns, so the parameter is moved to the turn nearest the
  // middle of the range. Over 3 to 7 with turn 1, an angle of -1 becomes 5.28. Clamping first
  // would wrongly give 3.
  param += period * std::round((middle - param) / period);
  return std::clamp(param, start, end);
}

double KxDbCurvePiece::lengthBetween(double from, double to) const {
  if (isStraight()) return u.length() * (to - from);
  const double long1 = u.length(), long2 = v.length();
  const bool isRound =
      std::abs(long1 - long2) <= 1e-12 * long1 && std::abs(u.dotProduct(v)) <= 1e-12 * long1 * long1;
  if (isRound) return long1 * std::abs(turn) * (to - from);
  constexpr int kSteps = 512;
  // Simpson's rule for an ellipse, whose length has no simple formula. The number of steps must
  // stay even for the weights 1, 4, 2, ..., 4, 1. A range given backwards yields a negative
  // length, as in the cases above.
  const double step = (to - from) / kSteps;
  const auto speed = [&](int i) {
    const double angle = turn * (from + step * i - base);
    return (v * std::cos(angle) - u * std::sin(angle)).length() * std::abs(turn);
  };
  double sum = speed(0) + speed(kSteps);
  for (int i = 1; i < kSteps; ++i) sum += speed(i) * (i % 2 ? 4 : 2);
  return sum * step / 3;
}

KxDbCurvePiece KxDbCurvePiece::transformed(const KxGeMatrix3d& transform) const {
  // Parameters and turn stay as they are, because a linear map carries origin, u and v to those of
  // the new shape. An unevenly scaled circle simply becomes an ellipse.
  KxDbCurvePiece piece = *this;
  piece.origin = transform * origin;
  piece.u = transform * u;
  piece.v = transform * v;
  return piece;
}

Kstx::ErrorStatus KxDbCurve::getStartParam(double& param) const {
  const KxArray<KxDbCurvePiece> all = pieces();
  if (all.isEmpty() || !std::isfinite(all[0].start)) return Kstx::eNotApplicable;
  param = all[0].start;
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbCurve::getEndParam(double& param) const {
  const KxArray<KxDbCurvePiece> all = pieces();
  if (all.isEmpty() || !std::isfinite(all.last().end)) return Kstx::eNotApplicable;
  param = all.last().end;
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbCurve::getStartPoint(KxGePoint3d& point) const {
  double param = 0;
  const Kstx::ErrorStatus status = getStartParam(param);
  return status == Kstx::eOk ? getPointAtParam(param, point) : status;
}

Kstx::ErrorStatus KxDbCurve::getEndPoint(KxGePoint3d& point) const {
  double param = 0;
  const Kstx::ErrorStatus status = getEndParam(param);
  return status == Kstx::eOk ? getPointAtParam(param, point) : status;
}

Kstx::ErrorStatus KxDbCurve::getPointAtParam(double param, KxGePoint3d& point) const {
  constexpr double kRounding = 1e-9;
  const KxArray<KxDbCurvePiece> all = pieces();
  // A closed round curve takes any finite parameter, brought back by whole turns: over 0 to 6.28,
  // 7 becomes about 0.72.
  const bool isWhole = all.length() == 1 && !all[0].isStraight() && isClosed();
  if (isWhole)
    param -= (all[0].end - all[0].start) * std::floor((param - all[0].start) / (all[0].end - all[0].start));
  for (const KxDbCurvePiece& piece : all) {
    const double room = kRounding * std::max(1.0, std::abs(param));
    // Written as a negation so that a parameter that isn't a number is refused too. At a joint the
    // earlier piece answers.
    if (!(param >= piece.start - room && param <= piece.end + room)) continue;
    point = piece.pointAt(std::clamp(param, piece.start, piece.end));
    return Kstx::eOk;
  }
  return Kstx::eInvalidInput;
}

Kstx::ErrorStatus KxDbCurve::getParamAtPoint(const KxGePoint3d& point, double& param) const {
  double least = std::numeric_limits<double>::infinity();
  for (const KxDbCurvePiece& piece : pieces()) {
    const double near = piece.paramNear(point), away = piece.pointAt(near).distanceTo(point);
    // Points farther off than rounding explains aren't on the curve. Of equally near pieces the
    // first one wins.
    if (!(away <= nearness(point) && away < least)) continue;
    least = away;
    param = near;
  }
  return std::isfinite(least) ? Kstx::eOk : Kstx::eInvalidInput;
}

Kstx::ErrorStatus KxDbCurve::getDistAtParam(double param, double& distance) const {
  double sum = 0;
  for (const KxDbCurvePiece& piece : pieces()) {
    if (!piece.isFinite()) return Kstx::eNotApplicable;
    if (param > piece.end) {
      sum += piece.lengthBetween(piece.start, piece.end);
      continue;
    }
    // A parameter before this piece and beyond the last one belongs to none, so the call fails.
    if (param < piece.start) break;
    distance = sum + piece.lengthBetween(piece.start, param);
    return Kstx::eOk;
  }
  return Kstx::eInvalidInput;
}

bool KxDbCurve::isClosed() const {
  const KxArray<KxDbCurvePiece> all = pieces();
  // A lone line is never closed, even when it has no length and its ends coincide.
  const bool isPoint = all.length() == 1 && all[0].isStraight();
  if (isPoint || all.isEmpty() || !all[0].isFinite() || !all.last().isFinite()) return false;
  return isNear(all[0].pointAt(all[0].start), all.last().pointAt(all.last().end));
}
