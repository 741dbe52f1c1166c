#include "kxdb/dictionary.h"

#include <algorithm>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/member_walk.h"

static void writeMember(KxDbDwgFiler& filer, const KxDbDictionaryEntry& entry) {
  writeMember(filer, entry.name);
  writeMember(filer, entry.id);
}
static void readMember(KxDbDwgFiler& filer, KxDbDictionaryEntry& entry) {
  readMember(filer, entry.name);
  readMember(filer, entry.id);
}
static bool isLost(const KxDbDictionaryEntry& entry) { return entry.id.isNull(); }

KXDB_DEFINE(KxDbDictionary, KxDbObject, L"DICTIONARY", KXDB_DICTIONARY_MEMBERS)

Kstx::ErrorStatus KxDbDictionary::getAt(const KxString& name, KxDbObjectId& id) const {
  for (const KxDbDictionaryEntry& entry : entries_) {
    if (entry.id.isErased() || entry.name.compareNoCase(name.view()) != 0) continue;
    id = entry.id;
    return Kstx::eOk;
  }
  return Kstx::eKeyNotFound;
}

bool KxDbDictionary::has(const KxString& name) const {
  KxDbObjectId id;
  return getAt(name, id) == Kstx::eOk;
}

Kstx::ErrorStatus KxDbDictionary::nameAt(KxDbObjectId id, KxString& name) const {
  for (const KxDbDictionaryEntry& entry : entries_) {
    if (entry.id != id || id.isErased()) continue;
    name = entry.name;
    return Kstx::eOk;
  }
  return Kstx::eKeyNotFound;
}

Kstx::ErrorStatus KxDbDictionary::setAt(const KxString& name, KxDbObject* object) {
  if (!object) return Kstx::eNullPtr;
  if (name.isEmpty()) return Kstx::eInvalidKey;
  if (!database()) return Kstx::eNotInDatabase;
  if (!object->objectId().isNull()) return Kstx::eAlreadyInDb;
  Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  KxDbObjectId earlier;
  if (getAt(name, earlier) == Kstx::eOk) {
    const KxDbObjectPointer<KxDbObject> replaced(earlier, KxDb::kForWrite);
    if (!replaced) return replaced.status();
    replaced->erase();
  }
  status = makeResident(database(), object, objectId());
  if (status == Kstx::eOk) entries_.append({name, object->objectId()});
  return status;
}

Kstx::ErrorStatus KxDbDictionary::remove(const KxString& name) {
  KxDbObjectId id;
  Kstx::ErrorStatus status = getAt(name, id);
  if (status == Kstx::eOk) status = beginChange();
  if (status != Kstx::eOk) return status;
  const auto gone = std::find_if(entries_.begin(), entries_.end(),
                                 [&](const KxDbDictionaryEntry& entry) { return entry.id == id; });
  entries_.removeAt(static_cast<int>(gone - entries_.begin()));
  return Kstx::eOk;
}

KxArray<KxDbDictionaryEntry> KxDbDictionary::entries() const {
  KxArray<KxDbDictionaryEntry> live;
  for (const KxDbDictionaryEntry& entry : entries_)
    if (!entry.id.isErased()) live.append(entry);
  return live;
}
