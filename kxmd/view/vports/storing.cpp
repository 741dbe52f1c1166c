/*
 * Saves, restores, deletes and renames configurations by changing the viewport records that bear
 * their names. The functions first open all existing records they need for writing, then add
 * copies, and erase old records last. An early return thus leaves the drawing as it was:
 * AddedRecords takes its copies back, and ChangedRecords just closes.
 */
#include "view/vports/storing.h"

#include "kxcore/viewports.h"
#include "view/vports/record_sets.h"

namespace {

bool addCopy(AddedRecords& added, KxDbObjectId source, const KxString& name) {
  const ViewportRecordPointer from(source);
  ViewportRecordPointer copy(new KxDbViewportTableRecord);
  return from && copy->copyFrom(from.get()) == Kstx::eOk && added.add(copy, name);
}

// An index below zero gives no ids, and a ChangedRecords without ids counts as open.
KxArray<KxDbObjectId> idsAt(const VportsConfigurationSet& set, int index) {
  return index < 0 ? KxArray<KxDbObjectId>() : set.configurations[index].ids;
}

}  // namespace

bool saveActiveConfiguration(const VportsConfigurationSet& set, const KxString& name) {
  const int active = activeConfigurationIndex(set);
  ChangedRecords replaced(idsAt(set, findConfiguration(set, name)));
  if (active < 0 || !replaced.areOpen()) return false;
  AddedRecords added(set.database);
  for (const KxDbObjectId& id : set.configurations[active].ids)
    if (!addCopy(added, id, name)) return false;
  // Only when all copies are in are they kept and the former records erased.
  added.keep();
  replaced.erase();
  return true;
}

bool restoreConfiguration(const VportsConfigurationSet& set, const KxString& name) {
  const int restored = findConfiguration(set, name), active = activeConfigurationIndex(set);
  if (restored < 0) return true;
  const KxArray<KxDbObjectId> waiting = idsAt(set, restored), shown = idsAt(set, active);
  const KxDbObjectId currentId =
      active >= 0 ? findRecordByViewportNumber(set.configurations[active], currentViewportNumber())
                  : KxDbObjectId();

  // The record of the current viewport is overwritten, not erased. This expects a saved
  // configuration to have at least one record.
  const ViewportRecordPointer current(currentId, KxDb::kForWrite), first(waiting[0]);
  if (!currentId.isNull() && !current) return false;
  const bool staysCurrent = current && first;
  // Leaves out the current record, which is already open for writing and has to survive the
  // erasing.
  ChangedRecords replaced(shown, currentId);
  if (!replaced.areOpen()) return false;
  AddedRecords added(set.database);
  // With three saved records and a current one, the first goes into the current record and the
  // other two are added.
  for (int i = staysCurrent ? 1 : 0; i < waiting.length(); ++i)
    if (!addCopy(added, waiting[i], viewportActiveNameStr)) return false;
  if (staysCurrent) {
    // Waits until the copies have succeeded, as nothing here would undo it. The name is set after
    // copying, so that the active one stands.
    current->copyFrom(first.get());
    current->setName(viewportActiveNameStr);
  }
  added.keep();
  replaced.erase();
  // Comes last, when the table holds the new configuration.
  kxedVportTableRecords2Vports();
  return true;
}

bool deleteConfiguration(const VportsConfigurationSet& set, const KxString& name) {
  const int found = findConfiguration(set, name);
  ChangedRecords deleted(idsAt(set, found));
  deleted.erase();
  // An unknown name has an empty set that counts as open, so found is tested too.
  return found >= 0 && deleted.areOpen();
}

bool commitConfigurationEdits(const VportsConfigurationSet& set) {
  struct Edit {
    const VportsConfiguration& configuration;
    ChangedRecords records;
  };
  // The first loop only opens records; nothing changes until every edit has its own.
  std::vector<Edit> edits;
  for (const VportsConfiguration& configuration : set.configurations) {
    const bool isRenamed = configuration.displayName.compareNoCase(configuration.name.view()) != 0;
    if (!configuration.deleted && !isRenamed) continue;
    edits.push_back({configuration, ChangedRecords(configuration.ids)});
    if (!edits.back().records.areOpen()) return false;
  }
  for (Edit& edit : edits) {
    // A configuration both renamed and deleted is just erased.
    if (edit.configuration.deleted)
      edit.records.erase();
    else
      edit.records.setName(edit.configuration.displayName);
  }
  return true;
}
