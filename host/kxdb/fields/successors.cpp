#include "host/kxdb/fields/successors.h"

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/field.h"
#include "kxdb/xrecord.h"

namespace {

constexpr const wchar_t* kOriginal = L"KXDB_ORIGINAL";

void rememberOriginal(KxDbObjectId copy, KxDbObjectId original) {
  if (!entryOf(liveObject<KxDbObject>(copy)->extensionDictionary(), kOriginal).isNull()) return;
  const KxDbObjectPointer<KxDbObject> open(copy, KxDb::kForWrite);
  if (!open || open->createExtensionDictionary() != Kstx::eOk) return;
  const KxDbObjectPointer<KxDbDictionary> dictionary(open->extensionDictionary(), KxDb::kForWrite);
  const KxDbObjectPointer<KxDbXrecord> record(new KxDbXrecord);
  if (!dictionary || dictionary->setAt(kOriginal, record.get()) != Kstx::eOk) return;
  constexpr int kLongInteger = 160;
  KxArray<KxDbXrecordItem> items;
  items.append(KxDbXrecordItem{kLongInteger, Host::current().drawings.remembered(original)});
  record->setItems(items);
}

// Null for a copy that remembers none.
KxDbObjectId originalOf(const KxDbXrecord& record) {
  const KxArray<KxDbXrecordItem> items = record.items();
  const auto* number = items.isEmpty() ? nullptr : items[0].value.get<std::int64_t>();
  return number ? Host::current().drawings.meant(*number) : KxDbObjectId();
}

void nameInstead(const KxDbDatabase& drawing, KxDbObjectId before, KxDbObjectId now) {
  const LockedLayersOpen all;
  for (const KxDbObjectId id : drawing.state().fields)
    if (const auto* field = liveObject<KxDbField>(id); field && kxdbGetFieldObjectIds(field).contains(before))
      if (const KxDbObjectPointer<KxDbField> open(id, KxDb::kForWrite); open) open->nameInstead(before, now);
}

}  // namespace

void rememberNamedOriginals(const KxDbDatabase& source, const KxDbIdMapping& mapping) {
  for (const KxDbObjectId id : source.state().fields) {
    const auto* field = mapping.compute(id).isCloned ? nullptr : liveObject<KxDbField>(id);
    if (!field) continue;
    for (const KxDbObjectId& named : kxdbGetFieldObjectIds(field))
      if (const KxDbIdPair pair = mapping.compute(named); pair.isCloned && pair.isPrimary)
        rememberOriginal(pair.value, named);
  }
}

void takePlacesOfOriginals(const KxArray<KxDbObjectId>& copies) {
  for (const KxDbObjectId& copy : copies) {
    const auto* object = liveObject<KxDbObject>(copy);
    const KxDbObjectPointer<KxDbXrecord> record(
        object ? entryOf(object->extensionDictionary(), kOriginal) : KxDbObjectId(), KxDb::kForWrite);
    const KxDbObjectId original = record ? originalOf(*record) : KxDbObjectId();
    if (original.database() != copy.database()) continue;  // which it may still come back to
    record->erase();
    if (original.isErased()) nameInstead(*copy.database(), original, copy);
  }
}
