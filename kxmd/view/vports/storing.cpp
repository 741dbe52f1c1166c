#include "view/vports/storing.h"

#include "kxcore/viewports.h"
#include "view/vports/added_records.h"

namespace {

using RecordPointer = KxDbObjectPointer<KxDbViewportTableRecord>;

bool addCopy(AddedRecords& added, KxDbObjectId source, const KxString& name) {
  const RecordPointer from(source);
  RecordPointer copy(new KxDbViewportTableRecord);
  return from && copy->copyFrom(from.get()) == Kstx::eOk && added.add(copy, name);
}

}  // namespace

bool saveActiveConfiguration(const VportsConfigurationSet& set, const KxString& name) {
  const int active = activeConfigurationIndex(set), replaced = findConfiguration(set, name);
  if (active < 0) return false;
  AddedRecords added(set.database);
  for (const KxDbObjectId& id : set.configurations[active].ids)
    if (!addCopy(added, id, name)) return false;
  added.keep();
  if (replaced >= 0) eraseRecords(set.configurations[replaced].ids);
  return true;
}

bool restoreConfiguration(const VportsConfigurationSet& set, const KxString& name) {
  const int restored = findConfiguration(set, name), active = activeConfigurationIndex(set);
  if (restored < 0) return true;
  KxArray<KxDbObjectId> shown, waiting = set.configurations[restored].ids;
  if (active >= 0) shown = set.configurations[active].ids;
  const KxDbObjectId currentId =
      active >= 0 ? findRecordByViewportNumber(set.configurations[active], currentViewportNumber())
                  : KxDbObjectId();

  AddedRecords added(set.database);
  const RecordPointer current(currentId, KxDb::kForWrite), first(waiting[0]);
  if (!currentId.isNull() && !current) return false;
  const bool staysCurrent = current && first;
  for (int i = staysCurrent ? 1 : 0; i < waiting.length(); ++i)
    if (!addCopy(added, waiting[i], viewportActiveNameStr)) return false;
  if (staysCurrent) {
    current->copyFrom(first.get());
    current->setName(viewportActiveNameStr);
  }
  added.keep();
  eraseRecords(shown, staysCurrent ? currentId : KxDbObjectId());
  kxedVportTableRecords2Vports();
  return true;
}

bool deleteConfiguration(const VportsConfigurationSet& set, const KxString& name) {
  const int found = findConfiguration(set, name);
  if (found >= 0) eraseRecords(set.configurations[found].ids);
  return found >= 0;
}
