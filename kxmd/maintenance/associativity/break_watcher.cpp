/*
 * Collects, while commandActive is set, which objects that break dimensions and multileaders were
 * changed or erased, and works through them afterwards. modified() files each object under the
 * break data that watches it. evaluatePendingBreaks() then drops references to erased objects and
 * has the breaks computed anew.
 */
#include "maintenance/associativity/break_watcher.h"

#include <algorithm>

#include "access/object_access.h"
#include "access/working_drawing.h"
#include "kxdb/dictionary.h"
#include "kxdb/dimension.h"
#include "kxdb/leader.h"

void KstxDimBreakWatcherPE::modified(KxDbObject* watching, const KxDbObject* notifying) {
  if (!commandActive || !watching || !notifying || !watching->isKindOf(KxDbBreakData::desc())) return;
  const KxDbObjectId data = watching->objectId(), changed = notifying->objectId(),
                     dimension = static_cast<KxDbBreakData*>(watching)->dimObjId();
  if (watching->database() != workingDrawing()) return;
  // Changes of the dimension itself or of its break data do not count as changes of an object that
  // breaks it.
  if (data.isErased() || dimension.isErased() || !changed.isValid() || changed == dimension ||
      changed == data)
    return;
  // Goes by the state at this moment: an object changed first and erased later is in both lists.
  KxArray<KxDbObjectId>& ids = (changed.isErased() ? erasedRefs : modifiedRefs)[data];
  if (!ids.contains(changed)) ids.append(changed);
}

void KstxDimBreakWatcherPE::forget() {
  commandActive = false;
  erasedRefs.clear();
  modifiedRefs.clear();
}

namespace {

KxDbObjectId dimensionOf(KxDbObjectId breakData) {
  const auto data = openObjectSafe<KxDbBreakData>(breakData, KxDb::kForRead);
  const KxDbObjectId id = data ? data->dimObjId() : KxDbObjectId();
  return id.isErased() ? KxDbObjectId() : id;
}

void recompute(KxDbObjectId id) {
  if (const auto dimension = openObjectSafe<KxDbDimension>(id, KxDb::kForWrite))
    dimension->recomputeDimBlock(true);
  if (const auto leader = openObjectSafe<KxDbMLeader>(id, KxDb::kForWrite)) leader->recomputeBreakPoints();
}

bool leadsTo(const KxDbBreakPointRef& reference, KxDbObjectId id) {
  return reference.getBreakPointId().objectIds().contains(id);
}

KxDbObjectId dictionaryOf(KxDbObjectId id) {
  const auto object = openObjectSafe(id, KxDb::kForRead);
  const bool mayBreak =
      object && (object->isKindOf(KxDbDimension::desc()) || object->isKindOf(KxDbMLeader::desc()));
  return mayBreak ? object->extensionDictionary() : KxDbObjectId();
}

}  // namespace

void removeBreakRefsToErased(KxDbObjectId dimension, KxDbObjectId erased) {
  {
    const auto dictionary = openObjectSafe<KxDbDictionary>(dictionaryOf(dimension), KxDb::kForWrite);
    KxDbObjectId dataId;
    if (!dictionary || dictionary->getAt(kKxDbBreakDataName, dataId) != Kstx::eOk) return;
    const auto data = openObjectSafe<KxDbBreakData>(dataId, KxDb::kForWrite);
    if (!data) return;
    KxArray<KxDbBreakPointRef> kept;
    for (const KxDbBreakPointRef& reference : data->getBreakPointRef())
      if (!leadsTo(reference, erased)) kept.append(reference);
    // Nothing led to the erased object, so the dimension needs no new computation.
    if (kept.length() == data->getBreakPointRef().length()) return;
    if (const auto object = openObjectSafe(erased, KxDb::kForWrite)) object->removePersistentReactor(dataId);
    data->deleteAllBreakPointRefs();
    for (const KxDbBreakPointRef& reference : kept) data->addBreakPointRef(reference);
    // Of three references with two to the erased object, one stays. With none left the break data
    // goes, and the dictionary too if it held nothing else.
    if (kept.isEmpty()) {
      dictionary->remove(kKxDbBreakDataName);
      if (dictionary->numEntries() == 0) dictionary->erase();
      data->erase();
    }
  }
  // Stands after the block, so that dictionary and break data are closed before the dimension is
  // opened for writing.
  recompute(dimension);
}

void evaluatePendingBreaks(KstxDimBreakWatcherPE& watcher, bool evaluate) {
  const auto erasedRefs = std::exchange(watcher.erasedRefs, {}),
             modifiedRefs = std::exchange(watcher.modifiedRefs, {});
  // Turns the watcher off, so that the changes made below are not noted as new ones.
  watcher.forget();
  if (!evaluate) return;
  // Erased objects come first, so the computation for modified ones works without the dropped
  // references.
  for (const auto& [data, ids] : erasedRefs)
    if (const KxDbObjectId dimension = dimensionOf(data); !dimension.isNull())
      for (const KxDbObjectId& id : ids) removeBreakRefsToErased(dimension, id);
  for (const auto& [data, ids] : modifiedRefs)
    if (const KxDbObjectId dimension = dimensionOf(data); !dimension.isNull()) recompute(dimension);
}
