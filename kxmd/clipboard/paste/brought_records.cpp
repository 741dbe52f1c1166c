#include "clipboard/paste/brought_records.h"

#include "access/object_access.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"

namespace {

// Not in the dictionary of an object, which goes with that.
bool isNamed(KxDbObjectId id) {
  if (isIdOf<KxDbSymbolTableRecord>(id)) return true;
  const auto object = openObjectSafe(id, KxDb::kForRead);
  const auto owner =
      openObjectSafe<KxDbDictionary>(object ? object->ownerId() : KxDbObjectId(), KxDb::kForRead);
  const KxDbObjectId named = id.database()->namedObjectsDictionaryId();
  return owner && (owner->objectId() == named || owner->ownerId() == named);
}

}  // namespace

void BroughtRecords::onDeepCloneEnd(KxDbIdMapping& mapping) {
  for (const auto& [original, copy] : mapping.pairs())
    if (copy.isCloned && !copy.value.isErased() && isNamed(copy.value)) ids_.append(copy.value);
}

void BroughtRecords::erase(KxDbObjectId block) {
  for (const KxDbObjectId& id : ids_) {
    auto record = openObjectSafe(id, KxDb::kForWrite);
    if (!record) continue;
    const KxDbObjectId owner = record->ownerId();
    record->erase();
    record.close();
    const bool isNew = isIdOf<KxDbDictionary>(owner) && owner.handle() > block.handle();
    const auto holder =
        isNew ? openObjectSafe<KxDbDictionary>(owner, KxDb::kForWrite) : KxDbObjectPointer<KxDbDictionary>();
    if (holder && holder->numEntries() == 0) holder->erase();
  }
  ids_.removeAll();
}
