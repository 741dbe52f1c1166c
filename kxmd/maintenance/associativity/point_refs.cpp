/*
 * Looks up, removes and cleans up the point references of an association, and keeps the reactors
 * on the referenced geometry in step with them. Taking a reference away goes through
 * removeRefAt(), which clears the slot and then drops reactors that no other slot needs. After
 * that, eraseDimAssocIfUnreferenced() removes an association without references from its
 * dimension. stopFollowing() and followAgain() with one argument switch only the reactors and
 * leave the references as they are.
 */
#include "maintenance/associativity/point_refs.h"

#include "access/local_message.h"
#include "access/object_access.h"
#include "kxcore/print.h"
#include "kxdb/dictionary.h"

namespace {

// What a lost reference led to and no other one does needn't tell the association of its changes any more.
void stopFollowing(const KxDbDimAssoc& association, const KxDbOsnapPointRef& lost, int index) {
  for (const KxDbFullSubentPath* path : {&lost.getIdPath(), &lost.getIntIdPath()})
    for (const KxDbObjectId& id : path->objectIds()) {
      // If slots 0 and 1 both lead to the same line, losing slot 0 must not take the reactor from
      // it, or the association would no longer hear of changes that slot 1 depends on.
      if (id.isErased() || otherPointRefReferencesObject(association, id, index)) continue;
      const auto object = openObjectSafe(id, KxDb::kForWrite);
      if (object) object->removePersistentReactor(association.objectId());
    }
}

bool removeRefAt(KxDbDimAssoc& association, int index) {
  // The shared pointer keeps the reference alive after its slot is cleared, so its paths can still
  // be walked below.
  const auto reference = osnapPointRef(association, index);
  if (!reference || association.setPointRef(index, nullptr) != Kstx::eOk) return false;
  stopFollowing(association, *reference, index);
  return true;
}

// Counts references of other kinds as well, unlike osnapPointRef(), so an association that holds
// only such ones isn't erased.
bool hasPointRefs(const KxDbDimAssoc& association) {
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i)
    if (association.pointRef(i)) return true;
  return false;
}

void eraseFrom(KxDbObject& dimension, KxDbDimAssoc& association) {
  // The association's id is needed for the reactor and for finding the dictionary entry, so the
  // association itself is erased last.
  dimension.removePersistentReactor(association.objectId());
  if (const auto dictionary =
          openObjectSafe<KxDbDictionary>(dimension.extensionDictionary(), KxDb::kForWrite)) {
    KxString name;
    if (dictionary->nameAt(association.objectId(), name) == Kstx::eOk) dictionary->remove(name);
    // Entries of others keep the dictionary alive.
    if (dictionary->numEntries() == 0) dictionary->erase();
  }
  association.erase();
}

}  // namespace

std::shared_ptr<const KxDbOsnapPointRef> osnapPointRef(const KxDbDimAssoc& association, int index) {
  const KxDbPointRefPtr reference = association.pointRef(index);
  if (!reference || !reference->isKindOf(KxDbOsnapPointRef::desc())) return nullptr;
  return std::static_pointer_cast<const KxDbOsnapPointRef>(reference);
}

// Finds the id at any depth of either path, whereas collectPointRefIds() gathers just the first id
// of each.
bool isReferenceTo(const KxDbOsnapPointRef& reference, KxDbObjectId id) {
  return reference.getIdPath().objectIds().contains(id) || reference.getIntIdPath().objectIds().contains(id);
}

KxArray<KxDbObjectId> collectPointRefIds(const KxDbDimAssoc& association) {
  KxArray<KxDbObjectId> ids;
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const auto reference = osnapPointRef(association, i);
    if (!reference) continue;
    for (const KxDbFullSubentPath* path : {&reference->getIdPath(), &reference->getIntIdPath()}) {
      const KxArray<KxDbObjectId>& own = path->objectIds();
      if (!own.isEmpty() && !own[0].isNull() && !ids.contains(own[0])) ids.append(own[0]);
    }
  }
  return ids;
}

bool otherPointRefReferencesObject(const KxDbDimAssoc& association, KxDbObjectId id, int index) {
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const auto reference = i == index ? nullptr : osnapPointRef(association, i);
    if (reference && isReferenceTo(*reference, id)) return true;
  }
  return false;
}

bool pointRefsReferenceObject(const KxDbDimAssoc& association, KxDbObjectId id) {
  // No slot has the index -1, so none is left out.
  return otherPointRefReferencesObject(association, id, -1);
}

void detachPointRefsFromObject(KxDbDimAssoc& association, KxDbObjectId id, bool report) {
  // Runs through all slots, as several points may refer to the same object.
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const auto reference = osnapPointRef(association, i);
    if (reference && isReferenceTo(*reference, id)) removeRefAt(association, i);
  }
  eraseDimAssocIfUnreferenced(association);
  if (report) reportDisassociation();
}

void detachPointRefAt(KxDbDimAssoc& association, int index) {
  removeRefAt(association, index);
  // Told only when the last reference went; a dimension that still follows another point stays
  // associated.
  if (eraseDimAssocIfUnreferenced(association)) reportDisassociation();
}

namespace {

// Reaches the objects at every level of both paths, not just the outermost; those that can't be
// opened for writing are passed over.
template <typename Change>
void changeGeometry(const KxDbDimAssoc& association, Change change) {
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const auto reference = osnapPointRef(association, i);
    if (!reference) continue;
    for (const KxDbFullSubentPath* path : {&reference->getIdPath(), &reference->getIntIdPath()})
      for (const KxDbObjectId& id : path->objectIds())
        if (const auto object = openObjectSafe(id, KxDb::kForWrite)) change(*object);
  }
}

}  // namespace

void stopFollowing(const KxDbDimAssoc& association) {
  changeGeometry(association,
                 [&](KxDbObject& object) { object.removePersistentReactor(association.objectId()); });
}

void followAgain(const KxDbDimAssoc& association) {
  changeGeometry(association,
                 [&](KxDbObject& object) { object.addPersistentReactor(association.objectId()); });
}

// True means that the association was erased by this call. It is false when references remain,
// when it was erased before, and when the dimension can't be opened.
bool eraseDimAssocIfUnreferenced(KxDbDimAssoc& association) {
  if (association.isErased() || hasPointRefs(association)) return false;
  const auto dimension = openObjectSafe(association.dimObjId(), KxDb::kForWrite);
  if (dimension) eraseFrom(*dimension, association);
  return static_cast<bool>(dimension);
}

KxDbObjectPointer<KxDbDimAssoc> openDimAssocOf(const KxDbObject& object) {
  KxDbObjectId id;
  {
    // The inner block lets go of the dictionary before the association is opened.
    const auto dictionary = openObjectSafe<KxDbDictionary>(object.extensionDictionary(), KxDb::kForRead);
    if (!dictionary || dictionary->getAt(kKxDbDimAssocName, id) != Kstx::eOk) return {};
  }
  return openObjectSafe<KxDbDimAssoc>(id, KxDb::kForWrite);
}

void detachRefsOutsideSet(KxDbEntity& dimension, const std::set<KxDbObjectId>& movedIds) {
  const auto association = openDimAssocOf(dimension);
  if (!association) return;
  // The set is compared with outermost objects: for a line inside a block reference, the id of the
  // block reference must be in it, not that of the line.
  for (const KxDbObjectId& id : collectPointRefIds(*association))
    if (!movedIds.contains(id)) detachPointRefsFromObject(*association, id, true);
  // Also clears away an association that had no references to begin with, for which the loop has
  // nothing to do.
  if (!association->isErased() && !hasPointRefs(*association)) eraseFrom(dimension, *association);
}

void reportDisassociation() { kxutPrintf(L"%s\n", messageText(32280, L"\n标注已解除关联。")); }
