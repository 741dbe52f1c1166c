/*
 * Brings the trans-spatial dimensions in paper space up to date. The associations are first
 * collected by id with everything opened for reading, then each is opened for writing and
 * evaluated again. Changed points are written back only if they differ from the old ones.
 */
#include "view/trans_spatial_dims.h"

#include "access/object_access.h"
#include "kxbase/error.h"
#include "kxdb/database.h"
#include "kxdb/safe_open.h"
#include "maintenance/associativity/dimension_update.h"
#include "maintenance/associativity/evaluation.h"

namespace {

KxArray<KxDbObjectId> transSpatialDims(KxDbObjectId space) {
  KxArray<KxDbObjectId> found;
  const auto block = castToBlockTableRecord(KxDbObjectIdImpl::safeOpenObject(space, KxDb::kForRead, false));
  for (const KxDbObjectId& id : block->entityIds()) {
    // The class is known from the id, so other entities needn't be opened.
    if (!id.objectClass()->isDerivedFrom(KxDbDimension::desc())) continue;
    const auto dimension = openObjectSafe(id, KxDb::kForRead);
    const auto association = dimension ? openDimAssocOf(*dimension) : KxDbObjectPointer<KxDbDimAssoc>();
    if (association && association->isTransSpatial()) found.append(association->objectId());
  }
  return found;
}

bool areSamePlaces(const AssocPoints& a, const AssocPoints& b, int count) {
  return std::equal(a.begin(), a.begin() + count, b.begin(), isSamePlace);
}

// A dimension that is right already isn't written, or there would be something to undo and to save.
void reevaluate(KxDbDimAssoc& association) {
  AssocPoints points{};
  const int count = getDimAssocPoints(association, points);
  // Copied before the calls below change points, as the comparison at the end needs the old
  // places.
  const AssocPoints own = points;
  updateNearPointParams(association, points, false);
  // The update before this can erase the association, and then there is nothing left to evaluate.
  if (association.isErased()) return;
  evaluateAssocPointRefs(association, points);
  updateAssocDimlfac(association);
  if (!areSamePlaces(own, points, count)) applyDimAssocPoints(association, points);
}

}  // namespace

void reevaluateTransSpatialDims(KxDbDatabase* database) try {
  // With tilemode on, model space is shown and no layout needs fitting.
  if (!database || database->tilemode()) return;
  for (const KxDbObjectId& id : transSpatialDims(database->paperSpaceId()))
    if (const auto association = openObjectSafe<KxDbDimAssoc>(id, KxDb::kForWrite)) reevaluate(*association);
} catch (const KxError&) {  // the later ones stay as they are
}
