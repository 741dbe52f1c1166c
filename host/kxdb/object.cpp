/*
 * Holds what database objects have in common: filing their members, the extension dictionary,
 * persistent reactors and the text field. A method that changes a member calls beginChange first
 * and gives up when that fails, so a resident object changes only while it is open for writing and
 * undo knows its earlier state. Objects outside a drawing pass that test freely.
 */
#include "kxdb/object.h"

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/extended_data.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/file/member_walk.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"

KXRX_DEFINE_ABSTRACT(KxDbObject, KxGiDrawable)

KxDbObject::KxDbObject() = default;
KxDbObject::~KxDbObject() {
  // An object without an id never came into a drawing, so it still has to drop its field itself.
  if (id_.isNull()) dropOwnFields(textField_);
}

void KxDbObject::writeMembers(KxDbDwgFiler& filer) const {
  filer.writeClass(KxDbObject::desc());
  // Writing and reading expand the same list, which keeps their order alike; a member added there
  // is both written and read.
  KXDB_OBJECT_MEMBERS(KXDB_WRITE_MEMBER, KXDB_WRITE_MEMBER)
}
void KxDbObject::readMembers(KxDbDwgFiler& filer) {
  filer.readClass(KxDbObject::desc());
  KXDB_OBJECT_MEMBERS(KXDB_READ_MEMBER, KXDB_READ_MEMBER)
}

Kstx::ErrorStatus KxDbObject::dwgOut(KxDbDwgFiler* filer) const {
  if (!filer) return Kstx::eNullPtr;
  writeMembers(*filer);
  return filer->filerStatus();
}

Kstx::ErrorStatus KxDbObject::dwgIn(KxDbDwgFiler* filer) {
  if (!filer) return Kstx::eNullPtr;
  // Reading overwrites the members, so the earlier state has to be noted before it begins.
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  ObjectAccess::read(*this, *filer);
  return filer->filerStatus();
}

Kstx::ErrorStatus KxDbObject::createExtensionDictionary() {
  // An erased dictionary doesn't count as there: a new one takes its place.
  if (liveObject<KxDbDictionary>(extensionDictionary_)) return Kstx::eOk;
  if (!database()) return Kstx::eNotInDatabase;
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  const KxDbObjectPointer<KxDbDictionary> dictionary(new KxDbDictionary);
  // The dictionary gets its id only here, so this has to come before the id is stored. It can't
  // fail, as a new object has no id yet.
  makeResident(database(), dictionary.get(), id_);
  extensionDictionary_ = dictionary->objectId();
  return Kstx::eOk;
}

KxArray<KxDbObjectId> KxDbObject::persistentReactors() const {
  KxArray<KxDbObjectId> ids;
  for (const KxDbObjectId& id : persistentReactors_) ids.append(id);
  return ids;
}

Kstx::ErrorStatus KxDbObject::addPersistentReactor(KxDbObjectId id) {
  if (id.isNull()) return Kstx::eNullObjectId;
  if (hasPersistentReactor(id)) return Kstx::eDuplicateKey;
  const Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk) persistentReactors_.append(id);
  return status;
}

Kstx::ErrorStatus KxDbObject::removePersistentReactor(KxDbObjectId id) {
  if (!hasPersistentReactor(id)) return Kstx::eKeyNotFound;
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  persistentReactors_.remove(id);
  // The drawing's notes on filled hatches must not go on naming a follower that no longer follows.
  if (database()) database()->state().filledHatches.forget(id);
  return status;
}

bool KxDbObject::hasFields() const { return textFieldOf(*this) != nullptr; }

Kstx::ErrorStatus KxDbObject::getField(const KxString& key, KxDbObjectId& id) const {
  // There is one field at most, under this key. On failure the caller's id stays untouched.
  if (!(key == L"TEXT") || textField_.isErased()) return Kstx::eKeyNotFound;
  id = textField_;
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbObject::removeField(const KxString& key) {
  KxDbObjectId id;
  const Kstx::ErrorStatus status = getField(key, id);
  if (status != Kstx::eOk) return status;
  if (!isWriteEnabled()) return Kstx::eNotOpenForWrite;
  // The object lets go of the field before it is dropped, so that it never points to a dropped
  // one.
  dropFields({exchangeTextField(*this, {})});
  return status;
}
