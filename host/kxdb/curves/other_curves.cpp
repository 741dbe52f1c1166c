/*
 * Gives splines, rays and endless lines the pieces by which the general curve code measures them,
 * and moves and lists these entities. A spline is turned into a run of short lines whose
 * parameters together cover 0 to 1, built afresh from its points at each call. Rays and endless
 * lines are one straight piece with an infinite end, and share their transform and listing through
 * templates.
 */
#include "kxdb/other_curves.h"

#include <limits>

#include "host/kxdb/curves/smooth_path.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"

KXDB_DEFINE(KxDbSpline, KxDbCurve, L"SPLINE", KXDB_SPLINE_MEMBERS)
KXDB_DEFINE(KxDbRay, KxDbCurve, L"RAY", KXDB_ENDLESS_MEMBERS)
KXDB_DEFINE(KxDbXline, KxDbCurve, L"XLINE", KXDB_ENDLESS_MEMBERS)
KXRX_DEFINE(KxDbHelix, KxDbSpline, L"HELIX")
KXDB_DEFINE(KxDbShape, KxDbEntity, L"SHAPE", KXDB_SHAPE_MEMBERS)

namespace {

constexpr double kEndless = std::numeric_limits<double>::infinity();

// Halfway points between halfway points, until one is left.
KxGePoint3d pointOnSpline(std::vector<KxGePoint3d> points, double part) {
  // Each round leaves one point fewer, overwriting the caller's copy in place. At part 0.5 the
  // points (0, 0), (1, 2), (2, 0) become (0.5, 1), (1.5, 1) and then (1, 1). At least one point is
  // needed, as the count is unsigned.
  for (std::size_t left = points.size() - 1; left > 0; --left)
    for (std::size_t i = 0; i < left; ++i) points[i] = points[i] + (points[i + 1] - points[i]) * part;
  return points[0];
}

std::vector<KxGePoint3d> pathTowards(const std::vector<KxGePoint3d>& points) {
  constexpr int kLines = 64;
  std::vector<KxGePoint3d> path{points.front()};
  for (int i = 1; i <= kLines; ++i) path.push_back(pointOnSpline(points, static_cast<double>(i) / kLines));
  return path;
}

template <typename Endless>
Kstx::ErrorStatus transformEndless(Endless& line, const KxGeMatrix3d& transform) {
  const KxGeVector3d way = transform * line.unitDir();
  // Tested before anything is set, so a transform that flattens the direction to nothing leaves
  // the line as it was.
  if (way.isZeroLength()) return Kstx::eInvalidInput;
  // The transform may scale, but parameters along these lines count distance, which needs a
  // direction of length 1.
  line.setUnitDir(way.normal());
  return line.setBasePoint(transform * line.basePoint());
}

template <typename Endless>
void listEndless(const Endless& line) {
  // Names the base class outright, because a plain call to list() would come back here without
  // end.
  line.KxDbCurve::list();
  listPoint(L"base point", line.basePoint());
  listVector(L"direction", line.unitDir());
}

}  // namespace

// It is drawn, measured and met as these short lines.
KxArray<KxDbCurvePiece> KxDbSpline::pieces() const {
  KxArray<KxDbCurvePiece> lines;
  // A single point makes no line, so such a spline has no pieces, and the queries for its start
  // and end answer eNotApplicable.
  if (controlPoints_.length() < 2) return lines;
  const std::vector<KxGePoint3d> points(controlPoints_.begin(), controlPoints_.end());
  const std::vector<KxGePoint3d> path = isThroughPoints_ ? smoothPath(points) : pathTowards(points);
  const double count = static_cast<double>(path.size() - 1);
  for (std::size_t i = 1; i < path.size(); ++i) {
    const double start = static_cast<double>(i - 1) / count;
    // With 64 lines the second one runs from 1/64 to 2/64. As base equals start, it begins at
    // origin, and since u is the step times count, 1/64 further on it reaches the next point
    // exactly where the next line begins.
    lines.append({.start = start,
                  .end = start + 1 / count,
                  .base = start,
                  .origin = path[i - 1],
                  .u = (path[i] - path[i - 1]) * count});
  }
  return lines;
}

Kstx::ErrorStatus KxDbSpline::transformBy(const KxGeMatrix3d& transform) {
  KxArray<KxGePoint3d> points = controlPoints();
  for (KxGePoint3d& point : points) point = transform * point;
  return setControlPoints(points);
}

Kstx::ErrorStatus KxDbSpline::moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) {
  // Without indices the points aren't set again. Otherwise each index must be a valid position
  // among the control points.
  if (indices.isEmpty()) return Kstx::eOk;
  KxArray<KxGePoint3d> points = controlPoints();
  for (const int i : indices) points[i] = points[i] + offset;
  return setControlPoints(points);
}

void KxDbSpline::list() const {
  KxDbCurve::list();
  for (const KxGePoint3d& point : controlPoints())
    listPoint(isThroughPoints() ? L"through point" : L"control point", point);
}

KxArray<KxDbCurvePiece> KxDbRay::pieces() const {
  // The infinite end makes the piece not finite, so length and end point are refused while points
  // at a given distance still work.
  return {{.end = kEndless, .origin = basePoint(), .u = unitDir()}};
}
Kstx::ErrorStatus KxDbRay::transformBy(const KxGeMatrix3d& transform) {
  return transformEndless(*this, transform);
}
void KxDbRay::list() const { listEndless(*this); }

KxArray<KxDbCurvePiece> KxDbXline::pieces() const {
  return {{.start = -kEndless, .end = kEndless, .origin = basePoint(), .u = unitDir()}};
}
Kstx::ErrorStatus KxDbXline::transformBy(const KxGeMatrix3d& transform) {
  return transformEndless(*this, transform);
}
void KxDbXline::list() const { listEndless(*this); }

Kstx::ErrorStatus KxDbShape::transformBy(const KxGeMatrix3d& transform) {
  return setPosition(transform * position());
}
