/*
 * Finds the points of a dimension on the geometry its references name, and corrects or gives up
 * references on the way. refreshNearPointParams goes through the reference slots and stores the
 * parameters it finds. evaluateAssocPointRefs needs the points found already: it takes the centre
 * from points[1] and puts the chord points of radial and diametric dimensions around it at the
 * arc's radius. The dimension's own direction is kept, and its extension arc is made to match
 * where there is one to compare.
 */
#include "maintenance/associativity/evaluation.h"

#include <optional>

#include "access/fuzzy_equal.h"
#include "access/object_access.h"
#include "access/turns.h"
#include "kxdb/angular_dimensions.h"
#include "kxdb/arc.h"
#include "kxdb/block_reference.h"
#include "kxdb/round_dimensions.h"
#include "maintenance/associativity/segment_geometry.h"
#include "maintenance/associativity/snap_location.h"
#include "maintenance/associativity/world_copy.h"

namespace {

template <typename Change>
void changeRef(KxDbDimAssoc& association, int index, Change change) {
  KxDbOsnapPointRef changed(*osnapPointRef(association, index));
  change(changed);
  association.setPointRef(index, &changed);
}

// One lost link is enough, since an entity inside blocks can't be reached without them. An empty
// path doesn't count as gone.
bool isGone(const KxDbFullSubentPath& path) {
  for (const KxDbObjectId& id : path.objectIds())
    if (id.isNull() || id.isErased()) return true;
  return false;
}

// An arc dimension with nothing left but its centre has lost what it measures.
bool isOnlyCenterOfArc(const KxDbDimAssoc& association, int index) {
  return index == 2 && isIdOf<KxDbArcDimension>(association.dimObjId()) && !association.pointRef(0) &&
         !association.pointRef(1);
}

}  // namespace

void storeNearPointParam(KxDbDimAssoc& association, int index, double param) {
  // Compared exactly, without a tolerance, so that even the smallest shift is stored.
  if (osnapPointRef(association, index)->nearPointParam() == param) return;
  changeRef(association, index, [&](KxDbOsnapPointRef& reference) { reference.setNearPointParam(param); });
}

void dropStaleXrefHandles(KxDbDimAssoc& association, KxDbObjectId blockId, int index) {
  {
    const auto reference = openObjectSafe<KxDbBlockReference>(blockId, KxDb::kForRead);
    const auto block = openObjectSafe<KxDbBlockTableRecord>(
        reference ? reference->blockTableRecord() : KxDbObjectId(), KxDb::kForRead);
    // The handles stay when the block is still external or the id leads to no block. Both objects
    // are closed at the end of this scope, before the reference is changed.
    if (!block || block->isFromExternalReference()) return;
  }
  const auto reference = osnapPointRef(association, index);
  const auto endsThere = [&](const KxDbFullSubentPath& path) {
    return !path.objectIds().isEmpty() && path.objectIds().last() == blockId;
  };
  if (endsThere(reference->getIdPath()) && !reference->getXrefHandles().isEmpty())
    changeRef(association, index,
              [](KxDbOsnapPointRef& changed) { changed.setXrefHandles(KxArray<KxDbHandle>()); });
  if (endsThere(reference->getIntIdPath()) && !reference->getXrefIntHandles().isEmpty())
    changeRef(association, index,
              [](KxDbOsnapPointRef& changed) { changed.setXrefIntHandles(KxArray<KxDbHandle>()); });
}

void refreshNearPointParams(KxDbDimAssoc& association, const KxArray<KxDbObjectId>& changedIds,
                            AssocPoints& points, SnapStart start) {
  // All slots are gone through, whatever changed; changedIds decides only whether stale handles
  // are looked for.
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const auto reference = osnapPointRef(association, i);
    if (!reference || isGone(reference->getIdPath())) continue;
    for (const KxDbFullSubentPath* path : {&reference->getIdPath(), &reference->getIntIdPath()}) {
      const KxDbObjectId outer = outerId(*path);
      if (!changedIds.contains(outer)) continue;
      dropStaleXrefHandles(association, outer, i);
      break;
    }
    double param = 0;
    // The reference is fetched again, because it may have been replaced above.
    const SnapLocation location = locateSnapPoint(association, *osnapPointRef(association, i),
                                                  points[static_cast<std::size_t>(i)], param, start);
    // Here the reference stays as it was, with nothing stored and nothing given up.
    if (location == SnapLocation::Unavailable) continue;
    // Slots 0 and 1 were settled earlier in this loop. If both are empty in an arc dimension, the
    // centre in slot 2 is given up although it was found.
    if (location == SnapLocation::Found && !isOnlyCenterOfArc(association, i)) {
      storeNearPointParam(association, i, param);
      continue;
    }
    detachPointRefAt(association, i);
    if (association.isErased()) return;
  }
}

namespace {

// The arc about whose centre a dimension's points lie.
struct ReferredArc {
  std::unique_ptr<KxDbEntity> entity;
  ArcGeometry shape;

  // An entity that isn't a curve can't be asked and counts as holding the point.
  bool holds(const KxGePoint3d& point) const {
    double param = 0;
    return !entity->isKindOf(KxDbCurve::desc()) ||
           static_cast<const KxDbCurve&>(*entity).getParamAtPoint(point, param) == Kstx::eOk;
  }
  bool hasRadius() const { return shape.radius > 1e-10; }
};

// From the centre; in some direction where there was none.
KxGeVector3d directionOf(const KxGeVector3d& way, const KxDbDimension& dimension) {
  return way.isZeroLength() ? KxGeMatrix3d::planeToWorld(dimension.normal()) * KxGeVector3d::kXAxis
                            : way.normal();
}

template <typename Dimension>
void keepExtensionInStep(KxDbObjectId id, const ReferredArc& arc, bool mayBeOpposite) {
  constexpr double kSame = 1e-10;
  double start = arc.shape.startAngle, end = arc.shape.endAngle;
  const auto dimension = openObjectSafe<Dimension>(id, KxDb::kForRead);
  const bool isOpposite =
      mayBeOpposite && arc.entity->isKindOf(KxDbArc::desc()) &&
      dimension->normal().angleTo(static_cast<const KxDbArc&>(*arc.entity).normal()) >= kHalfTurn - kSame;
  if (isOpposite) {
    // Seen from behind, an angle a reads as 180° - a and the sense of rotation turns, so start and
    // end change roles. An arc from 30° to 240° becomes -60° to 150°, and with a full turn added
    // to the negative one 300° to 150°.
    std::tie(start, end) = std::pair(kHalfTurn - end, kHalfTurn - start);
    // The tolerance keeps a zero that came out slightly negative from becoming a full turn.
    for (double* angle : {&start, &end})
      if (*angle < -kSame) *angle += 2 * kHalfTurn;
  }
  const bool isInStep = fuzzyEqual(dimension->extArcStartAngle(), start, kSame) &&
                        fuzzyEqual(dimension->extArcEndAngle(), end, kSame);
  if (isInStep || kxdbUpgradeOpen(dimension.get()) != Kstx::eOk) return;
  dimension->setExtArcStartAngle(start);
  dimension->setExtArcEndAngle(end);
}

void place(const KxDbRadialDimension& dimension, const ReferredArc& arc, AssocPoints& points) {
  const KxGeVector3d way = dimension.chordPoint() - dimension.center();
  // The dimension keeps its direction and takes the arc's radius. With the centre at (10,0),
  // radius 5 and an old chord point to the right of the old centre, this gives (15,0), or (5,0)
  // when the arc doesn't reach there. Without a radius the old length stays.
  const KxGeVector3d out = arc.hasRadius() ? directionOf(way, dimension) * arc.shape.radius : way;
  points[0] = points[1] + out;
  if (arc.hasRadius() && !arc.holds(points[0])) points[0] = points[1] - out;
}

void place(const KxDbDiametricDimension& dimension, const ReferredArc& arc, AssocPoints& points) {
  const KxGeVector3d way = (dimension.chordPoint() - dimension.farChordPoint()) * 0.5;
  const KxGeVector3d out = arc.hasRadius() ? directionOf(way, dimension) * arc.shape.radius : way;
  points[0] = points[1] + out;
  points[2] = points[1] - out;
  // Both ends lie on the full circle, but the chord point is to be one the arc reaches, so they
  // swap when the first isn't.
  if (arc.hasRadius() && !arc.holds(points[0])) std::swap(points[0], points[2]);
}

void place(const KxDbRadialDimensionLarge& dimension, const ReferredArc& arc, AssocPoints& points) {
  const KxGeVector3d way = dimension.chordPoint() - dimension.center();
  // The arc isn't asked here whether it holds the point, and the other side isn't tried.
  points[0] = points[1] + (arc.hasRadius() ? directionOf(way, dimension) * arc.shape.radius : way);
}

template <typename Dimension>
bool evaluateAs(KxDbObjectId id, const ReferredArc& arc, AssocPoints& points) {
  {
    // Closed again before keepExtensionInStep opens the dimension for itself and may upgrade it
    // for writing.
    const auto dimension = openObjectSafe<Dimension>(id, KxDb::kForRead);
    if (!dimension) return false;
    place(*dimension, arc, points);
  }
  if (arc.hasRadius())
    keepExtensionInStep<Dimension>(id, arc, !std::is_same_v<Dimension, KxDbRadialDimensionLarge>);
  return true;
}

std::optional<ReferredArc> arcOfCentre(const KxDbDimAssoc& association) {
  constexpr int kCenter = 1;
  const auto reference = osnapPointRef(association, kCenter);
  if (!reference) return {};
  WorldCopy copy = makeWorldCopyOfPathEntity(reference->getIdPath(), reference->getXrefHandles());
  if (!copy.entity) return {};
  const ArcGeometry shape = getArcGeometry(*copy.entity, segmentIndex(reference->getIdPath()));
  return ReferredArc{std::move(copy.entity), shape};
}

}  // namespace

void evaluateAssocPointRefs(const KxDbDimAssoc& association, AssocPoints& points) {
  const KxDbObjectId id = association.dimObjId();
  const std::optional<ReferredArc> arc = id.isErased() ? std::nullopt : arcOfCentre(association);
  if (!arc) return;
  // A type that doesn't fit answers false and the next is tried. For other dimensions the points
  // stay as they are.
  evaluateAs<KxDbRadialDimension>(id, *arc, points) || evaluateAs<KxDbDiametricDimension>(id, *arc, points) ||
      evaluateAs<KxDbRadialDimensionLarge>(id, *arc, points);
}
