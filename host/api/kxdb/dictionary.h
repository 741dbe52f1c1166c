#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxdb/open.h"

struct KxDbDictionaryEntry {
  KxString name;
  KxDbSoftOwnerId id;
};

#define KXDB_DICTIONARY_MEMBERS(F, OWN) \
  OWN(KxArray<KxDbDictionaryEntry>, entries, KxArray<KxDbDictionaryEntry>())

// Objects by name, in any case.
class KxDbDictionary : public KxDbObject {
  KXRX_DECLARE(KxDbDictionary)
  KXDB_MEMBERS(KXDB_DICTIONARY_MEMBERS)

 public:
  // The new object stays open for writing, and belongs to the caller when it isn't taken. An object that had
  // the name is erased.
  Kstx::ErrorStatus setAt(const KxString& name, KxDbObject* object);
  // Takes the entry out; the object itself stays.
  Kstx::ErrorStatus remove(const KxString& name);

  Kstx::ErrorStatus getAt(const KxString& name, KxDbObjectId& id) const;
  template <typename Class>
  Kstx::ErrorStatus getAt(const KxString& name, Class*& object, KxDb::OpenMode mode) const {
    KxDbObjectId id;
    const Kstx::ErrorStatus status = getAt(name, id);
    return status == Kstx::eOk ? kxdbOpenObject(object, id, mode) : status;
  }
  bool has(const KxString& name) const;
  Kstx::ErrorStatus nameAt(KxDbObjectId id, KxString& name) const;

  // The live entries in the order in which they were added.
  KxArray<KxDbDictionaryEntry> entries() const;
  int numEntries() const { return entries().length(); }
};
