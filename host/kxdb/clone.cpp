/*
 * Copies the members of one object into another, and whole sets of objects under a new owner. A
 * single copy goes through a record of members that is read back into the target; sets are checked
 * here and then handed to DeepClone.
 */
#include "kxdb/clone.h"

#include "host/kxdb/deep_clone.h"

KxDbObject* KxDbObject::clone() const {
  KxDbObjectPointer<KxDbObject> copy = newObjectLike(*this);
  // The caller owns the result, which is null if either step fails.
  return copy && copy->copyFrom(this) == Kstx::eOk ? copy.release() : nullptr;
}

Kstx::ErrorStatus KxDbObject::copyFrom(const KxDbObject* source) {
  if (!source) return Kstx::eNullPtr;
  // The source may be of a derived class, but not of a base class.
  if (!source->isKindOf(isA())) return Kstx::eNotThatKindOfClass;
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  // Reading the record overwrites these, so they are kept aside and put back: the target stays
  // where it is and keeps its own attachments.
  const KxDbObjectId owner = ownerId(), extension = extensionDictionary_, field = textField_;
  const auto reactors = persistentReactors_;
  CopiedMembers members(*source);
  // Owned objects can't have two owners, so references to them become null; others go on pointing
  // to the same object.
  members.translate(
      [](const StoredId& reference) { return reference.isOwned() ? KxDbObjectId() : reference.id; });
  members.writeTo(*this);
  extensionDictionary_ = extension;
  textField_ = field;
  persistentReactors_ = reactors;
  return setOwnerId(owner);
}

Kstx::ErrorStatus kxdbDeepCloneObjects(const KxArray<KxDbObjectId>& ids, KxDbObjectId owner,
                                       KxDbIdMapping& mapping) {
  return deepCloneObjects(ids, owner, mapping, [] {});
}

Kstx::ErrorStatus deepCloneObjects(const KxArray<KxDbObjectId>& ids, KxDbObjectId owner,
                                   KxDbIdMapping& mapping, const std::function<void()>& betweenTwo) {
  if (ids.isEmpty()) return Kstx::eOk;
  if (!owner.database()) return Kstx::eInvalidInput;
  // Checks every id before copying starts, so a bad one leaves nothing half done.
  for (const KxDbObjectId& id : ids) {
    if (id.isErased()) return Kstx::eWasErased;
    if (id.database() != ids[0].database()) return Kstx::eWrongDatabase;
  }
  DeepClone work(ids[0].database(), owner.database(), mapping);
  work.betweenTwo = betweenTwo;
  return work.copyAll({ids.begin(), ids.end()}, owner);
}
