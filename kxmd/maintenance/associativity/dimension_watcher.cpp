#include "maintenance/associativity/dimension_watcher.h"

#include <algorithm>

#include "access/object_access.h"
#include "access/scoped_value.h"
#include "access/working_drawing.h"
#include "kxbase/error.h"
#include "kxcore/regeneration.h"
#include "maintenance/associativity/dimension_update.h"
#include "maintenance/associativity/evaluation.h"

namespace {

void moveToGeometry(const KxDbDimAssoc& association, AssocPoints& points) {
  evaluateAssocPointRefs(association, points);
  updateAssocDimlfac(association);
  applyDimAssocPoints(association, points);
}

void noteErased(KstxDimAssocWatcherPE& watcher, KxDbDimAssoc& association, KxDbObjectId erased) {
  const bool isOwn = erased == association.dimObjId();
  {
    const ScopedValue quiet(watcher.watching, false);
    if (isOwn)
      detachAllPointRefs(association);
    else
      detachPointRefsFromObject(association, erased, !(watcher.commandFlags & KstxDimAssocWatcherPE::kBlock));
  }
  const auto entry = watcher.pending.find(association.objectId());
  if (entry == watcher.pending.end()) return;
  entry->second.remove(erased);
  if (isOwn || entry->second.isEmpty()) watcher.pending.erase(entry);
}

}  // namespace

void KstxDimAssocWatcherPE::modified(KxDbObject* object, const KxDbObject* notifying) try {
  if (!object || !notifying || !watching || object->isErased() || !object->isKindOf(KxDbDimAssoc::desc()))
    return;
  auto& association = static_cast<KxDbDimAssoc&>(*object);
  const KxDbObjectId changed = notifying->objectId(), dimension = association.dimObjId();
  if (!association.database() || association.database() != workingDrawing()) return;
  if (!dimension.isValid() || !changed.isValid()) return;
  if (changed != dimension && !pointRefsReferenceObject(association, changed)) return;
  if (changed.isErased()) {
    noteErased(*this, association, changed);
    return;
  }
  KxArray<KxDbObjectId>& ids = pending[association.objectId()];
  if (!ids.contains(changed)) ids.append(changed);
  if (!commandActive && dropOutsideCommands) pending.clear();
} catch (const KxError&) {
  // What can't be followed is left as it is; the change itself mustn't fail.
}

void KstxDimAssocWatcherPE::evaluate(KxDbDimAssoc* association) try {
  if (!association) return;
  const ScopedValue quiet(watching, false);
  AssocPoints points{};
  getDimAssocPoints(*association, points);
  updateNearPointParams(*association, points, true);
  if (!association->isErased()) moveToGeometry(*association, points);
} catch (const KxError&) {
}

bool takeDimensionSelfEdit(const KxDbDimAssoc& association, KxArray<KxDbObjectId>& changed) {
  if (!changed.remove(association.dimObjId())) return false;
  if (changed.isEmpty()) return true;
  for (const KxDbObjectId& id : collectPointRefIds(association))
    if (!changed.contains(id)) changed.append(id);
  return true;
}

namespace {

// A point that the user moved away from its geometry no longer follows it.
void detachMovedPoints(KxDbDimAssoc& association, const AssocPoints& own, int count,
                       const AssocPoints& onGeometry) {
  const auto ownEnd = own.begin() + count;
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs && !association.isErased(); ++i) {
    const KxGePoint3d& place = onGeometry[static_cast<std::size_t>(i)];
    const bool isThere =
        std::any_of(own.begin(), ownEnd, [&](const KxGePoint3d& point) { return isSamePlace(point, place); });
    if (!isThere && osnapPointRef(association, i)) detachPointRefAt(association, i);
  }
}

// An edit of the dimension may leave the centre of an arc in place and take the arrow away from it.
void returnToArc(const KxDbDimAssoc& association, const AssocPoints& own, int count) {
  AssocPoints onArc = own;
  evaluateAssocPointRefs(association, onArc);
  if (!std::equal(own.begin(), own.begin() + count, onArc.begin(), isSamePlace))
    applyDimAssocPoints(association, onArc);
}

void evaluateEntry(KstxDimAssocWatcherPE& watcher, KxDbObjectId id, KxArray<KxDbObjectId> changed) {
  const auto association = openObjectSafe<KxDbDimAssoc>(id, KxDb::kForWrite);
  if (!association) return;
  if (watcher.commandFlags & KstxDimAssocWatcherPE::kCopying) {
    dropLostPointRefs(*association, !(watcher.commandFlags & KstxDimAssocWatcherPE::kBlock));
    if (association->isErased()) return;
  }
  const bool isSelfEdit = takeDimensionSelfEdit(*association, changed);
  AssocPoints points{};
  if (!changed.isEmpty()) {
    getDimAssocPoints(*association, points);
    refreshNearPointParams(*association, changed, points,
                           isSelfEdit ? SnapStart::Point : SnapStart::Parameter);
    if (association->isErased()) return;
    moveToGeometry(*association, points);
  }
  if (!isSelfEdit) return;
  const int count = getDimAssocPoints(*association, points);
  AssocPoints own = points;
  updateNearPointParams(*association, points, false);
  if (association->isErased()) return;
  if (watcher.commandFlags & KstxDimAssocWatcherPE::kDimStyle && changed.isEmpty())
    return moveToGeometry(*association, points);
  if (isOneEndOfDiameterMoved(*association, own, points[1])) own[1] = points[1];
  detachMovedPoints(*association, own, count, points);
  if (!association->isErased()) returnToArc(*association, own, count);
}

}  // namespace

void evaluatePendingDimensions(KstxDimAssocWatcherPE& watcher, bool evaluate) {
  const auto pending = std::exchange(watcher.pending, {});
  if (evaluate && !pending.empty()) {
    kxedFlushDisplay();
    watcher.watching = false;
    watcher.dropOutsideCommands = true;
    for (const auto& [id, changed] : pending) try {
        evaluateEntry(watcher, id, changed);
      } catch (const KxError&) {  // the other dimensions still follow
      }
  }
  watcher.commandActive = false;
  watcher.watching = true;
  watcher.pending.clear();
  watcher.commandFlags = 0;
}
