/*
 * Measures and draws dimensions along straight lines: directly between two points, along a turned
 * direction, or from an origin along one axis. The first two share addSpan and differ in the
 * direction they give it. Where a kind has a rotation, this is carried over before the base class
 * changes the normal it refers to.
 */
#include "kxdb/linear_dimensions.h"

#include "host/kxdb/dimensions/parts.h"
#include "host/kxdb/dimensions/point_visiting.h"
#include "host/kxdb/entities/facing.h"
#include "host/kxdb/file/member_walk.h"

KXDB_DEFINE(KxDbAlignedDimension, KxDbDimension, L"DIMENSION", KXDB_ALIGNED_DIMENSION_MEMBERS)
KXDB_DEFINE(KxDbRotatedDimension, KxDbDimension, L"DIMENSION", KXDB_ROTATED_DIMENSION_MEMBERS)
KXDB_DEFINE(KxDbOrdinateDimension, KxDbDimension, L"DIMENSION", KXDB_ORDINATE_DIMENSION_MEMBERS)
KXDB_VISIT_POINTS(KxDbAlignedDimension, KXDB_ALIGNED_DIMENSION_POINTS)
KXDB_VISIT_POINTS(KxDbRotatedDimension, KXDB_ALIGNED_DIMENSION_POINTS)
KXDB_VISIT_POINTS(KxDbOrdinateDimension, KXDB_ORDINATE_DIMENSION_POINTS)

namespace {

// Between what is measured in a direction, along a line through a point.
void addSpan(const KxGePoint3d& from, const KxGePoint3d& to, const KxGePoint3d& onLine,
             const KxGeVector3d& along, DimensionParts& parts) {
  // Drops a point onto the dimension line. The direction must have length 1: with the line through
  // (0, 5) along x, (3, 0) lands on (3, 5).
  const auto foot = [&](const KxGePoint3d& point) {
    return onLine + along * (point - onLine).dotProduct(along);
  };
  const KxGePoint3d start = foot(from), end = foot(to);
  parts.addExtensionLine(from, start);
  parts.addExtensionLine(to, end);
  parts.addLine(start, end);
  // The two directions lead away from each other, out of the span.
  parts.addArrow(start, start - end);
  parts.addArrow(end, end - start);
  parts.setText(start + (end - start) * 0.5, along);
}

}  // namespace

double KxDbAlignedDimension::measurement() const { return xLine1Point().distanceTo(xLine2Point()); }

// The direction across the measured edge, in the dimension's plane: for an edge along x with the
// normal along z it is y. Swapping the points turns it round.
KxGeVector3d KxDbAlignedDimension::aside() const {
  return normal().crossProduct(xLine2Point() - xLine1Point()).normal();
}

Kstx::ErrorStatus KxDbAlignedDimension::moveStretchPointsAt(const KxArray<int>& indices,
                                                            const KxGeVector3d& offset) {
  constexpr int kDimensionLine = 2;
  // Taken before the points move, so that the line keeps its distance from the edge even when that
  // turns. When the line itself is among the moved points, its new place stands. The 2 must match
  // its place in the order of visiting.
  const double distance = (dimLinePoint() - xLine2Point()).dotProduct(aside());
  const Kstx::ErrorStatus status = KxDbDimension::moveStretchPointsAt(indices, offset);
  if (status != Kstx::eOk || indices.isEmpty() || indices.contains(kDimensionLine)) return status;
  return setDimLinePoint(xLine2Point() + aside() * distance);
}

void KxDbAlignedDimension::addParts(DimensionParts& parts) const {
  addSpan(xLine1Point(), xLine2Point(), dimLinePoint(), (xLine2Point() - xLine1Point()).normal(), parts);
}

KxGeVector3d KxDbRotatedDimension::direction() const {
  return KxGeMatrix3d::planeToWorld(normal()) * KxGeVector3d{std::cos(rotation()), std::sin(rotation()), 0};
}

double KxDbRotatedDimension::measurement() const {
  // Only the part along the direction counts: from (0, 0) to (3, 4) at rotation 0 this is 3, where
  // the aligned kind gives 5.
  return std::abs((xLine2Point() - xLine1Point()).dotProduct(direction()));
}

Kstx::ErrorStatus KxDbRotatedDimension::transformBy(const KxGeMatrix3d& transform) {
  // Checked here as well as in the base class, since the rotation would otherwise have changed by
  // the time that refuses.
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  // Needs the normal from before the transform, so it comes before the call that replaces it.
  setRotation(transformed(transform, {normal(), rotation()}).rotation);
  return KxDbDimension::transformBy(transform);
}

void KxDbRotatedDimension::addParts(DimensionParts& parts) const {
  addSpan(xLine1Point(), xLine2Point(), dimLinePoint(), direction(), parts);
}

double KxDbOrdinateDimension::measurement() const {
  // The offset is brought into the dimension's plane and then turned back by the rotation. An
  // offset of (3, 4) gives 3 along x and 4 along y at rotation 0, and the reverse at a quarter
  // turn.
  const KxGeVector3d away = KxGeMatrix3d::planeToWorld(normal()).inverse() * (definingPoint() - origin());
  const double sine = std::sin(rotation()), cosine = std::cos(rotation());
  return std::abs(isUsingXAxis() ? away.x * cosine + away.y * sine : away.y * cosine - away.x * sine);
}

Kstx::ErrorStatus KxDbOrdinateDimension::transformBy(const KxGeMatrix3d& transform) {
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  setRotation(transformed(transform, {normal(), rotation()}).rotation);
  return KxDbDimension::transformBy(transform);
}

void KxDbOrdinateDimension::addParts(DimensionParts& parts) const {
  parts.addLine(definingPoint(), leaderEndPoint());
  // The text sits at the end of the leader and runs in its direction.
  parts.setText(leaderEndPoint(), leaderEndPoint() - definingPoint());
}
