/*
 * Evaluates, measures and moves curves that stand apart from a drawing, single ones and chains of
 * them. A single curve rests on one piece, whose parameter counts length on a line and radians on
 * a round curve. A chain maps one global parameter onto its members through a table of running
 * starts, which evaluation, search and length all use. The table is derived from the members'
 * intervals, so it has to be rebuilt when those change.
 */
#include "kxdb/ge_curves.h"

#include <algorithm>
#include <limits>

KxGeEntity3d::~KxGeEntity3d() = default;

KxGePoint3d KxGeCurve3d::startPoint() const {
  KxGeInterval interval;
  getInterval(interval);
  return evalPoint(interval.lowerBound);
}

KxGePoint3d KxGeCurve3d::endPoint() const {
  KxGeInterval interval;
  getInterval(interval);
  return evalPoint(interval.upperBound);
}

bool KxGeCurve3d::isClosed(const KxGeTol& tol) const { return startPoint().isEqualTo(endPoint(), tol); }

bool KxGeCurve3d::isOn(const KxGePoint3d& point, const KxGeTol& tol) const {
  return evalPoint(paramOf(point)).isEqualTo(point, tol);
}

namespace {

// The same stretch, whose parameter grows by 1 with each unit of length, or of the angle.
KxDbCurvePiece inUnits(const KxDbCurvePiece& from) {
  if (from.isStraight()) {
    // A line from (0, 0, 0) to (3, 4, 0) over 0 to 1 has speed 5, so it ends at parameter 5 with u
    // = (0.6, 0.8, 0). One without length takes the x axis, which avoids dividing by zero.
    const double speed = from.u.length();
    return {.end = speed * (from.end - from.start),
            .origin = from.pointAt(from.start),
            .u = speed > 0 ? from.u * (1 / speed) : KxGeVector3d::kXAxis};
  }
  KxDbCurvePiece piece = from;
  piece.turn = 1;
  piece.base = 0;
  piece.start = (from.start - from.base) * std::abs(from.turn);
  piece.end = (from.end - from.base) * std::abs(from.turn);
  // Under a negative turn the sine changes sign and the cosine doesn't, so flipping v keeps every
  // point where it was while the turn becomes positive.
  if (from.turn < 0) piece.v = piece.v * -1;
  return piece;
}

}  // namespace

KxGeSimpleCurve3d::KxGeSimpleCurve3d(const KxDbCurvePiece& piece) : piece_(inUnits(piece)) {}

void KxGeSimpleCurve3d::setInterval(double lower, double upper) {
  piece_.start = lower;
  piece_.end = upper;
}

void KxGeSimpleCurve3d::getInterval(KxGeInterval& interval) const {
  interval.lowerBound = piece_.start;
  interval.upperBound = piece_.end;
}

void KxGeSimpleCurve3d::transformBy(const KxGeMatrix3d& transform) {
  // Scaling changes the length of u, so a line's interval has to be measured anew.
  piece_ = inUnits(piece_.transformed(transform));
}

KxGeLineSeg3d::KxGeLineSeg3d(const KxGePoint3d& from, const KxGePoint3d& to)
    : KxGeSimpleCurve3d({.end = 1, .origin = from, .u = to - from}) {}

KxGeCompositeCurve3d::KxGeCompositeCurve3d(Curves curves) : curves_(std::move(curves)) { placeStarts(); }

void KxGeCompositeCurve3d::placeStarts() {
  // There is one entry more than there are curves, and the last is the total. Lines of length 5
  // and 3 give 0, 5, 8.
  starts_ = {0};
  for (const auto& curve : curves_)
    starts_.push_back(starts_.back() + curve->piece().end - curve->piece().start);
}

double KxGeCompositeCurve3d::localToGlobalParam(double local, int index) const {
  const auto i = static_cast<std::size_t>(index);
  return starts_[i] + local - curves_[i]->piece().start;
}

double KxGeCompositeCurve3d::globalToLocalParam(double global, int& index) const {
  // The last start not beyond the value picks the curve, so a joint belongs to the later one: with
  // starts 0, 5, 8 a global 5 gives index 1. The clamp keeps 8 at index 1 as well, and sends
  // values below 0 to index 0.
  const auto next = std::upper_bound(starts_.begin(), starts_.end(), global);
  const auto last = static_cast<std::ptrdiff_t>(curves_.size()) - 1;
  const auto i = static_cast<std::size_t>(std::clamp<std::ptrdiff_t>(next - starts_.begin() - 1, 0, last));
  index = static_cast<int>(i);
  return global - starts_[i] + curves_[i]->piece().start;
}

void KxGeCompositeCurve3d::getInterval(KxGeInterval& interval) const {
  interval.lowerBound = 0;
  interval.upperBound = starts_.back();
}

KxGePoint3d KxGeCompositeCurve3d::evalPoint(double param) const {
  int index = 0;
  const double local = globalToLocalParam(param, index);
  return curves_[static_cast<std::size_t>(index)]->evalPoint(local);
}

double KxGeCompositeCurve3d::paramOf(const KxGePoint3d& point) const {
  double least = std::numeric_limits<double>::infinity(), param = 0;
  for (std::size_t i = 0; i < curves_.size(); ++i) {
    const double local = curves_[i]->paramOf(point);
    const double away = curves_[i]->evalPoint(local).distanceTo(point);
    // On a tie the earlier curve stays.
    if (away >= least) continue;
    least = away;
    param = localToGlobalParam(local, static_cast<int>(i));
  }
  return param;
}

double KxGeCompositeCurve3d::length(double from, double to) const {
  double sum = 0;
  int first = 0;
  globalToLocalParam(from, first);
  for (auto i = static_cast<std::size_t>(first); i < curves_.size() && starts_[i] < to; ++i) {
    const double lower = std::max(from, starts_[i]), upper = std::min(to, starts_[i + 1]);
    // Shifts a global parameter to the curve's own. From 4 to 6 with starts 0, 5, 8, the first
    // curve adds its stretch 4 to 5 and the second 5 to 6.
    const double start = curves_[i]->piece().start - starts_[i];
    if (upper > lower) sum += curves_[i]->length(lower + start, upper + start);
  }
  return sum;
}

void KxGeCompositeCurve3d::transformBy(const KxGeMatrix3d& transform) {
  for (const auto& curve : curves_) curve->transformBy(transform);
  placeStarts();
}

std::unique_ptr<KxGeEntity3d> KxGeCompositeCurve3d::copy() const {
  Curves copies;
  for (const auto& curve : curves_)
    copies.emplace_back(static_cast<KxGeSimpleCurve3d*>(curve->copy().release()));
  return std::make_unique<KxGeCompositeCurve3d>(std::move(copies));
}
