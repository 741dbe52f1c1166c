#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxdb/extended_data.h"
#include "kxdb/members.h"
#include "kxgi/drawable.h"

class KxDbDwgFiler;
class KxDbObjectReactor;
struct GUID;

#define KXDB_OBJECT_MEMBERS(F, OWN)                                                 \
  F(KxDbSoftPointerId, ownerId, setOwnerId, {})                                     \
  OWN(KxDbHardOwnerId, extensionDictionary, {})                                     \
  OWN(KxDbHardOwnerId, textField, {})                                               \
  OWN(KxArray<KxDbSoftPointerId>, persistentReactors, KxArray<KxDbSoftPointerId>()) \
  OWN(KxArray<KxDbXData>, extendedData, KxArray<KxDbXData>())

// An object of a drawing, or one that isn't in a drawing yet and then belongs to whoever made it. Objects of
// a drawing are used between opening and closing (see kxdb/open.h); setters refuse when that wasn't for
// writing.
class KxDbObject : public KxGiDrawable {
  KXRX_DECLARE(KxDbObject)
  KXDB_MEMBER_LIST(KXDB_OBJECT_MEMBERS)

 public:
  KxDbObject();
  ~KxDbObject() override;
  KxDbObject(const KxDbObject&) = delete;
  KxDbObject& operator=(const KxDbObject&) = delete;

  KxDbObjectId objectId() const { return id_; }
  KxDbDatabase* database() const { return id_.database(); }

  Kstx::ErrorStatus close();
  // Needs to be the only reader.
  Kstx::ErrorStatus upgradeOpen();
  Kstx::ErrorStatus downgradeOpen();
  bool isReadEnabled() const;
  bool isWriteEnabled() const;
  // Since it was opened; reactors still see it true.
  bool isModified() const;

  Kstx::ErrorStatus erase(bool erasing = true);
  bool isErased() const { return !id_.isNull() && id_.isErased(); }

  KxDbObjectId extensionDictionary() const { return extensionDictionary_; }
  // Makes it when there is none yet.
  Kstx::ErrorStatus createExtensionDictionary();

  // Other objects that follow this one, which their classes do by an extension (see kxdb/eval_watcher.h).
  KxArray<KxDbObjectId> persistentReactors() const;
  bool hasPersistentReactor(KxDbObjectId id) const { return persistentReactors_.contains(id); }
  Kstx::ErrorStatus addPersistentReactor(KxDbObjectId id);
  Kstx::ErrorStatus removePersistentReactor(KxDbObjectId id);

  // They hear of an object in a drawing until they are removed or the drawing goes. How it is open doesn't
  // matter.
  void addReactor(KxDbObjectReactor* reactor) const;
  void removeReactor(KxDbObjectReactor* reactor) const;

  // What an application, known by the name that the drawing has registered, has left with the object; null
  // without any.
  const KxArray<KxDbXDataItem>* xData(const wchar_t* application) const;
  // Registers the application when it must. Without items the application's data go.
  Kstx::ErrorStatus setXData(const wchar_t* application, const KxArray<KxDbXDataItem>& items);

  // Of its class, by which its properties are found.
  Kstx::ErrorStatus getClassID(GUID* id) const;

  // The field that gives the object its text has the key "TEXT", the only one there is.
  bool hasFields() const;
  Kstx::ErrorStatus getField(const KxString& key, KxDbObjectId& id) const;
  Kstx::ErrorStatus removeField(const KxString& key);

  // A copy in no drawing, without what the object owns or what follows it; null for a class that can't be
  // made by name.
  virtual KxDbObject* clone() const;

  // Takes over all members of an object of the same class, but neither its owner nor what it owns.
  Kstx::ErrorStatus copyFrom(const KxDbObject* source);

  Kstx::ErrorStatus dwgOut(KxDbDwgFiler* filer) const;
  Kstx::ErrorStatus dwgIn(KxDbDwgFiler* filer);

 protected:
  virtual void writeMembers(KxDbDwgFiler& filer) const;
  virtual void readMembers(KxDbDwgFiler& filer);

  void takeExtendedData(const KxArray<KxDbXData>& data) { extendedData_ = data; }

  // Every change of a field begins with this, and doesn't happen when it fails.
  Kstx::ErrorStatus beginChange();
  // The same before a new object is added to those that this one lists. To undo that takes the new object
  // away and leaves the list as it is, which passes over what isn't there.
  Kstx::ErrorStatus beginAdding();

  template <typename Field, typename Value>
  Kstx::ErrorStatus change(Field& field, const Value& value) {
    const Kstx::ErrorStatus status = beginChange();
    if (status == Kstx::eOk) field = value;
    return status;
  }

 private:
  KxDbObjectId id_;
};
