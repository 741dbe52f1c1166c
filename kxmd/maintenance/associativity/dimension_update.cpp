/*
 * Keeps associative dimensions and leaders in step with the geometry that they follow. One part
 * looks after the references: it stores near point parameters and drops what is no longer
 * attached, which may erase the association itself. The other part, applyDimAssocPoints(), writes
 * given points into the dimension, leader or multileader. Slot i of an association and points[i]
 * belong together.
 */
#include "maintenance/associativity/dimension_update.h"

#include <algorithm>

#include "access/object_access.h"
#include "kxdb/dimension_services.h"
#include "maintenance/associativity/apply_points.h"
#include "maintenance/associativity/evaluation.h"
#include "maintenance/associativity/snap_location.h"

void updateNearPointParams(KxDbDimAssoc& association, AssocPoints& points, bool store) {
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const auto reference = osnapPointRef(association, i);
    if (!reference) continue;
    double param = 0;
    const SnapLocation location =
        pointRefStillAttached(association, *reference)
            ? locateSnapPoint(association, *reference, points[static_cast<std::size_t>(i)], param)
            : SnapLocation::Lost;
    if (location == SnapLocation::Found && store) storeNearPointParam(association, i, param);
    if (location == SnapLocation::Lost) detachPointRefAt(association, i);
    // Letting go of a reference can erase the association, and its other slots must not be read
    // then.
    if (association.isErased()) return;
  }
}

bool dropLostPointRefs(KxDbDimAssoc& association, bool report) {
  bool hasDropped = false;
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const auto reference = osnapPointRef(association, i);
    if (!reference || pointRefStillAttached(association, *reference)) continue;
    association.setPointRef(i, nullptr);
    hasDropped = true;
  }
  // The erasing has to be tried whether or not a report is wanted, so it stands before report in
  // the condition.
  if (hasDropped && eraseDimAssocIfUnreferenced(association) && report) reportDisassociation();
  return hasDropped;
}

// It must be closed again before it can lose its association.
void freeFromLostGeometry(KxDbObjectId id) {
  KxDbObjectPointer<KxDbDimAssoc> association;
  if (const auto entity = openObjectSafe(id, KxDb::kForRead); entity) association = openDimAssocOf(*entity);
  if (association) dropLostPointRefs(*association, false);
}

bool isSamePlace(const KxGePoint3d& a, const KxGePoint3d& b) {
  const double largest =
      std::max({std::abs(a.x), std::abs(a.y), std::abs(a.z), std::abs(b.x), std::abs(b.y), std::abs(b.z)});
  // The tolerance grows with the coordinates, as the rounding of doubles does. Near 1 it is 1e-10;
  // for a coordinate of 1e6 it is 1e-8. The change comes at 1e4.
  return a.distanceTo(b) <= std::max(1e-10, 1e-14 * largest);
}

namespace {

// The others are the outlines of arcs.
bool isAttachedToCircle(const KxDbDimAssoc& association) {
  const KxArray<KxDbObjectId> ids = collectPointRefIds(association);
  // One circle among the references is enough.
  return std::any_of(ids.begin(), ids.end(), isIdOf<KxDbCircle>);
}

// Lines are written from the first to the last. One that follows nothing stays where it is.
void applyToMLeader(KxDbMLeader& leader, const KxDbDimAssoc& association, const AssocPoints& points) {
  // Counts lines through all leaders: with two lines in the first and one in the second, that one
  // has slot 2.
  int next = 0;
  for (const int index : leader.getLeaderIndexes())
    for (const int line : leader.getLeaderLineIndexes(index)) {
      if (next == KxDbDimAssoc::kMaxPointRefs) return;
      if (association.pointRef(next)) leader.setFirstVertex(line, points[static_cast<std::size_t>(next)]);
      // Also for a line without a reference, or the later ones would take the wrong points.
      ++next;
    }
}

template <typename Dimension, typename... More>
bool applyAs(KxDbObject& object, const AssocPoints& points, More... more) {
  if (!object.isKindOf(Dimension::desc())) return false;
  applyPoints(static_cast<Dimension&>(object), points, more...);
  return true;
}

void applyToDimension(KxDbDimension& dimension, const KxDbDimAssoc& association, const AssocPoints& points) {
  const bool isOnCircle = isAttachedToCircle(association);
  // An applyAs() answers true once it has applied the points, so the chain stops at the first
  // class that fits. The answer of the whole is not used.
  applyAs<KxDbAlignedDimension>(dimension, points) || applyAs<KxDbRotatedDimension>(dimension, points) ||
      applyAs<KxDbOrdinateDimension>(dimension, points) ||
      applyAs<KxDbRadialDimension>(dimension, points, isOnCircle) ||
      applyAs<KxDbDiametricDimension>(dimension, points, isOnCircle) ||
      applyAs<KxDb3PointAngularDimension>(dimension, points) ||
      applyAs<KxDb2LineAngularDimension>(dimension, points) || applyAs<KxDbArcDimension>(dimension, points) ||
      applyAs<KxDbRadialDimensionLarge>(dimension, points);
  KxDbRecomputeDimCtx(&dimension);
  kxdbUpdateOtherLayoutEnt(&dimension);
}

}  // namespace

void applyDimAssocPoints(const KxDbDimAssoc& association, const AssocPoints& points) {
  const auto object = openObjectSafe(association.dimObjId(), KxDb::kForWrite);
  if (!object || object->extensionDictionary().isErased()) return;
  // A leader follows with its first vertex alone.
  if (object->isKindOf(KxDbLeader::desc()))
    static_cast<KxDbLeader&>(*object).setVertexAt(0, points[0]);
  else if (object->isKindOf(KxDbMLeader::desc()))
    applyToMLeader(static_cast<KxDbMLeader&>(*object), association, points);
  else if (object->isKindOf(KxDbDimension::desc()))
    applyToDimension(static_cast<KxDbDimension&>(*object), association, points);
}
