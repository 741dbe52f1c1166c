/*
 * Goes through the pairs of a copy, has each copied association measured again, and undoes this
 * where the dimension would then measure another edge. Afterwards it compares how many points the
 * copy and its source refer to, and tells the user the totals.
 */
#include "host/kxdb/dimensions/kept_blocks.h"

#include <cmath>
#include <numbers>

#include "host/kxdb/dimensions/following.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/object_record.h"
#include "kxcore/print.h"
#include "kxdb/clone.h"
#include "kxdb/dimension_association.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/open.h"

namespace {

// Zero when the id leads to no live association.
int followedPoints(KxDbObjectId id) {
  const auto* association = liveObject<KxDbDimAssoc>(id);
  int count = 0;
  for (int i = 0; association && i < KxDbDimAssoc::kMaxPointRefs; ++i) count += !!association->pointRef(i);
  return count;
}

// From the first measured point to the second one; nothing for what doesn't measure along an edge.
KxGeVector3d edgeOf(KxDbObjectId id) {
  if (const auto* rotated = liveObject<KxDbRotatedDimension>(id))
    return rotated->xLine2Point() - rotated->xLine1Point();
  const auto* aligned = liveObject<KxDbAlignedDimension>(id);
  return aligned ? aligned->xLine2Point() - aligned->xLine1Point() : KxGeVector3d();
}

// An edge that was moved or stretched still leads much the same way.
bool mayBeSameEdge(const KxGeVector3d& one, const KxGeVector3d& other) {
  // True up to 45 degrees, in either direction: (10, 0) matches (8, 3) with 80 against about 60,
  // but not (3, 8) with 30. Two empty edges match as well, so kinds without an edge pass.
  return std::abs(one.dotProduct(other)) >= one.length() * other.length() / std::numbers::sqrt2;
}

void putBack(const ObjectRecord& before, KxDbObjectId dimensionId, KxDbObjectId associationId) {
  const KxDbObjectPointer<KxDbDimAssoc> association(associationId, KxDb::kForWrite);
  const KxDbObjectPointer<KxDbEntity> dimension(dimensionId, KxDb::kForWrite);
  if (!association || !dimension) return;
  // Without its references the association no longer pulls the dimension along, and the count
  // finds it lost.
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) association->setPointRef(i, nullptr);
  dimension->setOwnerId(dimension->ownerId());  // undo needs to know it as it is now
  before.writeTo(*dimension);
}

void measure(KxDbObjectId association) {
  const KxDbObjectId dimension = liveObject<KxDbDimAssoc>(association)->dimObjId();
  const KxGeVector3d edge = edgeOf(dimension);
  const auto* present = liveObject<KxDbEntity>(dimension);
  // Edge and record have to be taken before the move, which changes the dimension they describe.
  const ObjectRecord before = present ? ObjectRecord(*present) : ObjectRecord();
  moveToGeometry(association);
  if (!mayBeSameEdge(edge, edgeOf(dimension))) putBack(before, dimension, association);
}

}  // namespace

void measureKeptBlocks(const KxDbIdMapping& mapping) {
  int incomplete = 0, lost = 0;
  for (const auto& [key, pair] : mapping.pairs()) {
    if (!pair.isCloned || !liveObject<KxDbDimAssoc>(pair.value)) continue;
    measure(pair.value);
    const int points = followedPoints(pair.value);
    // With two points in the source, one in the copy is incomplete and none is lost.
    if (points < followedPoints(key)) ++(points > 0 ? incomplete : lost);
  }
  if (incomplete > 0)
    kxutPrintf(L"%d dimensions follow only some of their points, and may show what they did before.\n",
               incomplete);
  if (lost > 0) kxutPrintf(L"%d dimensions follow nothing any more, and show what they did before.\n", lost);
}
