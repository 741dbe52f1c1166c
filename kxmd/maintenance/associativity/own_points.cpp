/*
 * Reads the points of a dimension or leader into the slots by which its association numbers them.
 * getDimAssocPoints() opens the object, pointsAs() picks the matching pointsOf() by class, and the
 * result is copied to the front of the caller's array. The order inside each list is a contract:
 * the applyPoints() functions and the stored references use the same indexes.
 */
#include "access/object_access.h"
#include "kxdb/angular_dimensions.h"
#include "kxdb/leader.h"
#include "kxdb/round_dimensions.h"
#include "maintenance/associativity/point_refs.h"

namespace {

using PointList = std::vector<KxGePoint3d>;

PointList pointsOf(const KxDbLeader& leader) { return {leader.firstVertex()}; }

// The lines of each leader from the first to the last, as they are written.
PointList pointsOf(const KxDbMLeader& leader) {
  PointList points;
  for (const int index : leader.getLeaderIndexes()) {
    for (const int line : leader.getLeaderLineIndexes(index)) {
      KxGePoint3d first;
      // Stopping here keeps the list within the fixed size of AssocPoints, into which it is copied
      // unchecked.
      if (points.size() == KxDbDimAssoc::kMaxPointRefs) return points;
      leader.getFirstVertex(line, first);
      points.push_back(first);
    }
  }
  return points;
}

PointList pointsOf(const KxDbAlignedDimension& dimension) {
  return {dimension.xLine1Point(), dimension.xLine2Point()};
}
PointList pointsOf(const KxDbRotatedDimension& dimension) {
  return {dimension.xLine1Point(), dimension.xLine2Point()};
}
PointList pointsOf(const KxDbOrdinateDimension& dimension) {
  return {dimension.origin(), dimension.definingPoint()};
}
PointList pointsOf(const KxDbRadialDimension& dimension) {
  return {dimension.chordPoint(), dimension.center()};
}
PointList pointsOf(const KxDbDiametricDimension& dimension) {
  const KxGePoint3d chord = dimension.chordPoint(), far = dimension.farChordPoint();
  // The middle slot isn't stored in the dimension but worked out: chord points (0,0) and (10,0)
  // give (5,0).
  return {chord, chord + (far - chord) * 0.5, far};
}
PointList pointsOf(const KxDb3PointAngularDimension& dimension) {
  return {dimension.xLine1Point(), dimension.xLine2Point(), dimension.centerPoint()};
}
PointList pointsOf(const KxDb2LineAngularDimension& dimension) {
  // Both ends of the first line come before those of the second, so slot 2 is the start of the
  // second line.
  return {dimension.xLine1Start(), dimension.xLine1End(), dimension.xLine2Start(), dimension.xLine2End()};
}
PointList pointsOf(const KxDbArcDimension& dimension) {
  return {dimension.xLine1Point(), dimension.xLine2Point(), dimension.centerPoint()};
}
PointList pointsOf(const KxDbRadialDimensionLarge& dimension) {
  return {dimension.chordPoint(), dimension.center()};
}

// As the first class of which it is.
template <typename... Classes>
PointList pointsAs(const KxDbObject& object) {
  // The fold stops at the first class that fits, because the comma expression yields true after
  // the assignment. If one listed class derives from another, the earlier entry wins. An object of
  // no listed class leaves the list empty, and the count becomes 0.
  PointList points;
  (void)((object.isKindOf(Classes::desc()) &&
          (points = pointsOf(static_cast<const Classes&>(object)), true)) ||
         ...);
  return points;
}

}  // namespace

int getDimAssocPoints(const KxDbDimAssoc& association, AssocPoints& points) {
  const auto object = openObjectSafe(association.dimObjId(), KxDb::kForRead);
  // The caller's array is untouched in this case, so it should hold defined values beforehand.
  if (!object) return 0;
  const PointList own =
      pointsAs<KxDbLeader, KxDbMLeader, KxDbAlignedDimension, KxDbRotatedDimension, KxDbOrdinateDimension,
               KxDbRadialDimension, KxDbDiametricDimension, KxDb3PointAngularDimension,
               KxDb2LineAngularDimension, KxDbArcDimension, KxDbRadialDimensionLarge>(*object);
  std::copy(own.begin(), own.end(), points.begin());
  return static_cast<int>(own.size());
}
