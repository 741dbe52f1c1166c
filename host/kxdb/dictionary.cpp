/*
 * Keeps named objects as a list of entries, with an index of their names beside it in the state of
 * the drawing. The index is built from the list when a name is first looked for; setAt and remove
 * then change both, which must stay in step. Erasing an object leaves its entry in the list, so
 * nameAt and entries pass over erased ids.
 */
#include "kxdb/dictionary.h"

#include <algorithm>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/member_walk.h"
#include "kxdb/database.h"

static auto membersOf(const KxDbDictionaryEntry*) {
  return std::tuple(&KxDbDictionaryEntry::name, &KxDbDictionaryEntry::id);
}
static bool isLost(const KxDbDictionaryEntry& entry) { return entry.id.isNull(); }

KXDB_DEFINE(KxDbDictionary, KxDbObject, L"DICTIONARY", KXDB_DICTIONARY_MEMBERS)

namespace {

NameIndex& namesIn(const KxDbDictionary& dictionary, const KxArray<KxDbDictionaryEntry>& entries) {
  // try_emplace makes an empty index only for a dictionary that has none yet, so the list is
  // walked once and not at each lookup.
  const auto [index, isNew] = dictionary.database()->state().names.try_emplace(dictionary.objectId());
  if (isNew)
    for (const KxDbDictionaryEntry& entry : entries) index->second.add(entry.name.view(), entry.id);
  return index->second;
}

}  // namespace

Kstx::ErrorStatus KxDbDictionary::getAt(const KxString& name, KxDbObjectId& id) const {
  const KxDbObjectId found = database() ? namesIn(*this, entries_).find(name.view()) : KxDbObjectId();
  if (found.isNull()) return Kstx::eKeyNotFound;
  id = found;
  return Kstx::eOk;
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
  Kstx::ErrorStatus status = beginAdding();
  if (status != Kstx::eOk) return status;
  // Asked before the new object is added, since it would find that one afterwards. The erased
  // object's entry stays in the list, next to a new one of the same name.
  if (const KxDbObjectId earlier = namesIn(*this, entries_).findSpelt(name.view()); !earlier.isNull()) {
    const KxDbObjectPointer<KxDbObject> replaced(earlier, KxDb::kForWrite);
    if (!replaced) return replaced.status();
    replaced->erase();
  }
  status = makeResident(database(), object, objectId());
  if (status != Kstx::eOk) return status;
  // Only makeResident gives the object the id that both need.
  namesIn(*this, entries_).add(name.view(), object->objectId());
  entries_.append({name, object->objectId()});
  return status;
}

Kstx::ErrorStatus KxDbDictionary::remove(const KxString& name) {
  KxDbObjectId id;
  Kstx::ErrorStatus status = getAt(name, id);
  if (status == Kstx::eOk) status = beginChange();
  if (status != Kstx::eOk) return status;
  // Looked for by id, as the list may still hold an erased object under the same name.
  const auto gone = std::find_if(entries_.begin(), entries_.end(),
                                 [&](const KxDbDictionaryEntry& entry) { return entry.id == id; });
  namesIn(*this, entries_).remove(gone->name.view(), id);
  entries_.removeAt(static_cast<int>(gone - entries_.begin()));
  return Kstx::eOk;
}

KxArray<KxDbDictionaryEntry> KxDbDictionary::entries() const {
  KxArray<KxDbDictionaryEntry> live;
  for (const KxDbDictionaryEntry& entry : entries_)
    if (!entry.id.isErased()) live.append(entry);
  return live;
}
