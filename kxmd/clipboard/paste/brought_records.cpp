/*
 * Notes the named records and dictionary entries that come into a drawing with cloned objects, and
 * takes the unused ones out again on request. The reactor must be listening while the objects are
 * cloned, and the block that was made for them must be gone before erase(), or it still uses them.
 */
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
  // Accepts entries of the main dictionary and of those directly inside it.
  return owner && (owner->objectId() == named || owner->ownerId() == named);
}

void eraseRecord(KxDbObjectId id, KxDbObjectId block) {
  auto record = openObjectSafe(id, KxDb::kForWrite);
  if (!record) return;
  const KxDbObjectId owner = record->ownerId();
  record->erase();
  record.close();
  // Handles grow as objects are made, so a higher one than the block's marks a dictionary that
  // came later. Older ones stay even when empty.
  const bool isNew = isIdOf<KxDbDictionary>(owner) && owner.handle() > block.handle();
  const auto holder =
      isNew ? openObjectSafe<KxDbDictionary>(owner, KxDb::kForWrite) : KxDbObjectPointer<KxDbDictionary>();
  if (holder && holder->numEntries() == 0) holder->erase();
}

}  // namespace

void BroughtRecords::onDeepCloneEnd(KxDbIdMapping& mapping) {
  for (const auto& [original, copy] : mapping.pairs())
    if (copy.isCloned && !copy.value.isErased() && isNamed(copy.value)) ids_.append(copy.value);
}

// Some are used only by others of them, and come out unused when these have gone.
void BroughtRecords::erase(KxDbObjectId block) {
  // Each round purge() leaves the unused ids in the copy. Erased ones leave ids_, so the rounds
  // end when nothing unused remains.
  for (KxArray<KxDbObjectId> unused = ids_;
       !unused.isEmpty() && unused[0].database()->purge(unused) == Kstx::eOk && !unused.isEmpty();
       unused = ids_)
    for (const KxDbObjectId& id : unused) {
      eraseRecord(id, block);
      ids_.remove(id);
    }
  ids_.removeAll();
}
