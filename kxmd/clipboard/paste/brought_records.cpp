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
  return owner && owner->ownerId() == id.database()->namedObjectsDictionaryId();
}

}  // namespace

void BroughtRecords::onDeepCloneEnd(KxDbIdMapping& mapping) {
  for (const auto& [original, copy] : mapping.pairs())
    if (copy.isCloned && !copy.value.isErased() && isNamed(copy.value)) ids_.append(copy.value);
}

void BroughtRecords::erase() {
  for (const KxDbObjectId& id : ids_)
    if (const auto record = openObjectSafe(id, KxDb::kForWrite); record) record->erase();
  ids_.removeAll();
}
