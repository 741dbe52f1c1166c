/*
 * Erases DGN linetype data that only their own dictionary still holds. purgeOrphanedDgnLinetypes()
 * lists the dictionary's entries and the objects they use, and lets keepUnused() cut both lists
 * down to what is free. It then erases those entries or, when all of them are free, the dictionary
 * itself. purgeOrphanedDgnData() adds a printed message on the outcome.
 */
#include "maintenance/purge/purge_orphans.h"

#include "access/local_message.h"
#include "kxcore/print.h"
#include "kxdb/database.h"
#include "kxdb/dgn_linetypes.h"
#include "kxdb/dictionary.h"
#include "kxdb/entity.h"

namespace {

void eraseObject(KxDbObjectId id) {
  if (const KxDbObjectPointer<KxDbObject> object(id, KxDb::kForWrite); object) object->erase();
}

// Leaves in both lists what nothing but the dictionary holds. While that is erased, holding is no use.
bool keepUnused(const KxDbDatabase& database, KxDbObjectId dictionaryId, KxArray<KxDbObjectId>& entries,
                KxArray<KxDbObjectId>& used) {
  const KxDbObjectPointer<KxDbDictionary> dictionary(dictionaryId, KxDb::kForWrite);
  if (!dictionary || dictionary->erase() != Kstx::eOk) return false;
  const bool isKnown = database.purge(entries) == Kstx::eOk && database.purge(used) == Kstx::eOk;
  // Brought back even when a purge call failed, so that the caller can stop with the dictionary
  // still in place.
  dictionary->erase(false);
  return isKnown;
}

void eraseEntries(KxDbDgnLSModifiersPE& extension, KxArray<KxDbObjectId>& entries,
                  const KxArray<KxDbObjectId>& unused) {
  // The length is read anew each time, as the loop appends to the list it walks. If entries is [A]
  // and A uses a free B, the list becomes [A, B], and B is erased in the next round.
  for (int i = 0; i < entries.length(); ++i) {
    const KxDbObjectPointer<KxDbObject> entry(entries[i], KxDb::kForWrite);
    if (!entry) continue;
    KxDbObjectId used;
    // Only what has no other holder is added, and an object that two entries share is added once.
    if (extension.usedObject(entry.get(), used) && unused.contains(used) && !entries.contains(used))
      entries.append(used);
    entry->erase();
  }
}

}  // namespace

int purgeOrphanedDgnLinetypes(KxDbDatabase* database) {
  auto* extension = KxDbDgnLSModifiersPE::cast(KxDbEntity::desc()->getX(KxDbDgnLSModifiersPE::desc()));
  if (!extension || !database) return 0;
  const KxDbObjectId dictionaryId = extension->dictionaryId(database, false);
  KxDbObjectPointer<KxDbDictionary> dictionary(dictionaryId);
  if (!dictionary) return 0;
  KxArray<KxDbObjectId> entries, used;
  for (const KxDbDictionaryEntry& entry : dictionary->entries()) {
    entries.append(entry.id);
    const KxDbObjectPointer<KxDbObject> object(entry.id);
    KxDbObjectId id;
    if (object && extension->usedObject(object.get(), id)) used.append(id);
  }
  // Closed before keepUnused() opens the same dictionary for write, which an open reader would
  // block.
  dictionary.close();
  const int all = entries.length();
  if (all == 0 || !keepUnused(*database, dictionaryId, entries, used)) return 0;
  // Fewer entries than before means that some are still used, so the dictionary has to stay for
  // them. With 5 listed and 3 left, only those 3 go, along with the free objects they use.
  if (entries.length() < all) {
    eraseEntries(*extension, entries, used);
  } else {
    for (const KxDbObjectId& id : used) eraseObject(id);
    eraseObject(dictionaryId);
  }
  return entries.length();
}

void purgeOrphanedDgnData(const PurgeEngine& engine, bool verbose) {
  const int erased = purgeOrphanedDgnLinetypes(engine.database);
  if (!verbose) return;
  if (erased > 0)
    kxutPrintf(messageText(32432, L"\nOrphaned %s linetype data have been deleted\n"), L"DGN");
  else
    kxutPrintf(messageText(32433, L"\nNo Orphaned data found.\n"));
}
