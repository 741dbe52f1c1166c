/*
 * Collects in modified which objects changed or were erased, by association, and works that off in
 * evaluatePendingDimensions. Erased objects are settled first, then, after a command that brings
 * things back, the references lost earlier, and last the changed objects through evaluateEntry.
 * Changed geometry moves the dimension, whereas an edit of the dimension itself may cost it
 * references instead. This work runs with watching off, since the dimensions it writes would
 * otherwise be noted as changed again.
 */
#include "maintenance/associativity/dimension_watcher.h"

#include <algorithm>

#include "access/object_access.h"
#include "access/scoped_value.h"
#include "access/working_drawing.h"
#include "kxbase/error.h"
#include "kxcore/regeneration.h"
#include "maintenance/associativity/dimension_update.h"
#include "maintenance/associativity/evaluation.h"
#include "maintenance/associativity/snap_location.h"

namespace {

// The points must have been found before this is called. The arc comes first, because the points
// of a radius or diameter have to lie on it before they are written into the dimension.
void moveToGeometry(const KxDbDimAssoc& association, AssocPoints& points) {
  evaluateAssocPointRefs(association, points);
  updateAssocDimlfac(association);
  applyDimAssocPoints(association, points);
}

void add(KxDbObjectId changed, KxArray<KxDbObjectId>& ids) {
  if (!ids.contains(changed)) ids.append(changed);
}

// What goes together may come back together. Only at the end of the command is it clear what a dimension has
// lost.
void detachErased(KstxDimAssocWatcherPE& watcher) {
  const ScopedValue quiet(watcher.watching, false);
  // What an earlier erasing left to be restored is forgotten once a new one comes. When nothing
  // was erased it is kept, so that a later command can still bring it back.
  if (!watcher.erased.empty()) watcher.lost.clear();
  for (const auto& [id, lost] : std::exchange(watcher.erased, {})) try {
      const auto association = openObjectSafe<KxDbDimAssoc>(id, KxDb::kForWrite);
      if (!association || association->dimObjId().isErased()) continue;
      const auto entry = watcher.pending.find(id);
      for (const KxDbObjectId& object : lost) {
        if (!object.isErased()) continue;
        if (!association->isErased()) {
          watcher.lost.note(*association, object);
          detachPointRefsFromObject(*association, object, true);
        }
        // An erased object no longer counts as changed. With A and B pending and A erased, only B
        // is left to evaluate; with A alone the whole entry goes.
        if (entry != watcher.pending.end()) entry->second.remove(object);
      }
      if (entry != watcher.pending.end() && entry->second.isEmpty()) watcher.pending.erase(entry);
    } catch (const KxError&) {  // the others are still told
    }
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
  if (dimension.isErased()) {
    const ScopedValue quiet(watching, false);
    if (changed == dimension) stopFollowing(association);
    return;
  }
  if (changed.isErased()) {
    add(changed, erased[association.objectId()]);
    // Outside a command no end will come to settle this, so it is done at once.
    if (!commandActive) detachErased(*this);
    return;
  }
  add(changed, pending[association.objectId()]);
  // Changes outside commands are dropped right away, except after cal, which leaves them to be
  // evaluated at the start of the next command.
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

// For a dimension D that refers to L and M, {D, L} becomes {L, M} and {D} becomes empty, both with
// true, while {L} stays as it is with false. True with an empty list thus tells evaluateEntry that
// nothing but the dimension was edited.
bool takeDimensionSelfEdit(const KxDbDimAssoc& association, KxArray<KxDbObjectId>& changed) {
  if (!changed.remove(association.dimObjId())) return false;
  if (changed.isEmpty()) return true;
  for (const KxDbObjectId& id : collectPointRefIds(association))
    if (!changed.contains(id)) changed.append(id);
  return true;
}

namespace {

// A point that the user moved away from its geometry no longer follows it, even if it now lies where another
// one was. A dimension that was only turned round still measures the same.
void detachMovedPoints(KxDbDimAssoc& association, const AssocPoints& own, int count,
                       const AssocPoints& onGeometry) {
  // Points that merely changed places pass: with A and B on the geometry, a dimension at B and A
  // keeps both references.
  if (std::is_permutation(own.begin(), own.begin() + count, onGeometry.begin(), isSamePlace)) return;
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs && !association.isErased(); ++i) {
    const auto at = static_cast<std::size_t>(i);
    // A reference beyond the dimension's own points has nothing to be compared with and counts as
    // moved away.
    const bool isThere = i < count && isSamePlace(own[at], onGeometry[at]);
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

// A mirrored text can still be read, so that its point isn't the mirrored one. A dimension that was mirrored
// with it keeps its length.
void detachTurnedTexts(KxDbDimAssoc& association, const KxArray<KxDbObjectId>& changed) {
  AssocPoints own{};
  getDimAssocPoints(association, own);
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs && !association.isErased(); ++i) {
    const auto reference = osnapPointRef(association, i);
    if (!reference || !changed.contains(outerId(reference->getIdPath()))) continue;
    const int mode = reference->osnapType();
    KxGePoint3d place = own[static_cast<std::size_t>(i)];
    double param = 0;
    if ((mode == KxDb::kOsModeNode || mode == KxDb::kOsModeIns) &&
        locateSnapPoint(association, *reference, place, param) == SnapLocation::Found &&
        !isSamePlace(place, own[static_cast<std::size_t>(i)]))
      detachPointRefAt(association, i);
  }
}

// The list is taken by value because takeDimensionSelfEdit rewrites it. After a step that may give
// up references the association is looked at again before going on, since it may be erased by
// then.
void evaluateEntry(KstxDimAssocWatcherPE& watcher, KxDbObjectId id, KxArray<KxDbObjectId> changed) {
  const auto association = openObjectSafe<KxDbDimAssoc>(id, KxDb::kForWrite);
  if (!association || association->dimObjId().isErased()) return;
  if (watcher.commandFlags & KstxDimAssocWatcherPE::kBringingBack &&
      changed.contains(association->dimObjId())) {
    followAgain(*association);
    return watcher.evaluate(association.get());
  }
  if (watcher.commandFlags & KstxDimAssocWatcherPE::kCopying) {
    dropLostPointRefs(*association, !(watcher.commandFlags & KstxDimAssocWatcherPE::kBlock));
    if (association->isErased()) return;
  }
  if (watcher.commandFlags & KstxDimAssocWatcherPE::kMirroring && changed.contains(association->dimObjId())) {
    detachTurnedTexts(*association, changed);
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
  // Read again, because the dimension may just have been moved. own keeps these places while
  // points is overwritten with those on the geometry.
  const int count = getDimAssocPoints(*association, points);
  const AssocPoints own = points;
  updateNearPointParams(*association, points, false);
  if (association->isErased()) return;
  // A new style makes the dimension count as edited though nobody moved a point, so it is brought
  // to its geometry here instead of having its points compared.
  if (watcher.commandFlags & KstxDimAssocWatcherPE::kDimStyle && changed.isEmpty())
    return moveToGeometry(*association, points);
  detachMovedPoints(*association, own, count, points);
  if (!association->isErased()) returnToArc(*association, own, count);
}

void followWhatCameBack(KstxDimAssocWatcherPE& watcher) {
  const ScopedValue quiet(watcher.watching, false);
  for (const KxDbObjectId& id : watcher.lost.restore())
    watcher.evaluate(openObjectSafe<KxDbDimAssoc>(id, KxDb::kForWrite).get());
}

}  // namespace

void evaluatePendingDimensions(KstxDimAssocWatcherPE& watcher, bool evaluate) {
  // Erased objects go first, since that takes them out of pending before it is evaluated. This
  // happens even when the rest is discarded.
  detachErased(watcher);
  if (evaluate && watcher.commandFlags & KstxDimAssocWatcherPE::kBringingBack) followWhatCameBack(watcher);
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
  // Reset even when nothing was evaluated. classifyAssocCommand relies on that and sets its own
  // values afterwards.
  watcher.commandActive = false;
  watcher.watching = true;
  watcher.pending.clear();
  watcher.commandFlags = 0;
}
