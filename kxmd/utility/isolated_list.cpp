#include "utility/isolated_list.h"

#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/xrecord.h"

namespace {

constexpr const wchar_t *kDictionary = L"AEC_ISOLATED_OBJECTS", *kRecord = L"AEC_ISOLATED_OBJECTS_XRECORD";
constexpr int kObject = 340, kNoObject = 70;

// The entry of the name for writing, which is made anew where it isn't one of the class.
template <typename Class>
KxDbObjectPointer<Class> openEntry(KxDbObjectId dictionaryId, const wchar_t* name) {
  const KxDbObjectPointer<KxDbDictionary> dictionary(dictionaryId, KxDb::kForWrite);
  if (!dictionary) return {};
  KxDbObjectId id;
  if (dictionary->getAt(name, id) == Kstx::eOk)
    if (KxDbObjectPointer<Class> present(id, KxDb::kForWrite); present) return present;
  KxDbObjectPointer<Class> made(new Class);
  return dictionary->setAt(name, made.get()) == Kstx::eOk ? std::move(made) : KxDbObjectPointer<Class>();
}

KxDbObjectId findEntry(KxDbObjectId dictionaryId, const wchar_t* name) {
  const KxDbObjectPointer<KxDbDictionary> dictionary(dictionaryId);
  KxDbObjectId id;
  return dictionary && dictionary->getAt(name, id) == Kstx::eOk ? id : KxDbObjectId();
}

}  // namespace

bool writeIsolatedObjectList(KxDbDatabase* database, const KxArray<KxDbObjectId>& ids) {
  if (!database) return false;
  KxDbObjectPointer<KxDbDictionary> dictionary =
      openEntry<KxDbDictionary>(database->namedObjectsDictionaryId(), kDictionary);
  const KxDbObjectId dictionaryId = dictionary ? dictionary->objectId() : KxDbObjectId();
  dictionary.close();
  const KxDbObjectPointer<KxDbXrecord> record = openEntry<KxDbXrecord>(dictionaryId, kRecord);
  if (!record) return false;
  KxArray<KxDbXrecordItem> items;
  for (const KxDbObjectId& id : ids)
    if (id.isValid()) items.append({kObject, KxValue(KxDbSoftPointerId(id))});
  if (items.isEmpty()) items.append({kNoObject, KxValue(-1)});
  return record->setItems(items) == Kstx::eOk;
}

bool readIsolatedObjectList(const KxDbDatabase* database, KxArray<KxDbObjectId>& ids) {
  ids.removeAll();
  if (!database) return false;
  const KxDbObjectPointer<KxDbXrecord> record(
      findEntry(findEntry(database->namedObjectsDictionaryId(), kDictionary), kRecord));
  if (!record) return false;
  for (const KxDbXrecordItem& item : record->items()) {
    const auto* id = item.value.get<KxDbSoftPointerId>();
    if (item.code != kObject || !id) break;
    ids.append(*id);
  }
  return true;
}
