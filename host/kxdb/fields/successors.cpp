/*
 * Moves fields from an object that was cut to the copy that was pasted. rememberNamedOriginals
 * stores, in copies of objects that fields left behind still name, a number for the original.
 * takePlacesOfOriginals later reads these records among new copies, redirects the fields of the
 * drawing from what is gone to its copy, and then clears the records that have served. The host's
 * drawings turn ids into such numbers and back, and an original counts only in the drawing where
 * the copy now is.
 */
#include "host/kxdb/fields/successors.h"

#include <map>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/gone_objects.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/field.h"
#include "kxdb/xrecord.h"

namespace {

constexpr const wchar_t* kOriginal = L"KXDB_ORIGINAL";

KxDbObjectId recordOfOriginals(const KxDbObject& copy) {
  return entryOf(copy.extensionDictionary(), kOriginal);
}

KxDbObjectId meantBy(const KxDbXrecordItem& item) {
  const auto* number = item.value.get<std::int64_t>();
  return number ? Host::current().drawings.meant(*number) : KxDbObjectId();
}

// An object has one in each drawing from which it was taken.
void rememberOriginal(KxDbObjectId copy, KxDbObjectId original) {
  const KxDbObjectPointer<KxDbObject> open(copy, KxDb::kForWrite);
  if (!open || open->createExtensionDictionary() != Kstx::eOk) return;
  if (recordOfOriginals(*open).isNull()) {
    // Both pointers end with this block, before the record is looked up again and opened for
    // writing.
    const KxDbObjectPointer<KxDbDictionary> dictionary(open->extensionDictionary(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbXrecord> made(new KxDbXrecord);
    if (!dictionary || dictionary->setAt(kOriginal, made.get()) != Kstx::eOk) return;
  }
  const KxDbObjectPointer<KxDbXrecord> record(recordOfOriginals(*open), KxDb::kForWrite);
  if (!record) return;
  constexpr int kLongInteger = 160;
  KxArray<KxDbXrecordItem> items;
  // Leaves out items that lead to no drawing now and an earlier one for the same drawing, so that
  // no drawing has two.
  for (const KxDbXrecordItem& item : record->items())
    if (const KxDbObjectId known = meantBy(item); known.database() && known.database() != original.database())
      items.append(item);
  items.append(KxDbXrecordItem{kLongInteger, Host::current().drawings.remembered(original)});
  record->setItems(items);
}

// Null for a copy that remembers none in its own drawing.
KxDbObjectId originalOf(KxDbObjectId copy) {
  const auto* object = liveObject<KxDbObject>(copy);
  const auto* record = object ? liveObject<KxDbXrecord>(recordOfOriginals(*object)) : nullptr;
  if (!record) return {};
  // The record may name originals in several drawings; only one in the copy's own drawing counts.
  for (const KxDbXrecordItem& item : record->items())
    if (const KxDbObjectId original = meantBy(item); original.database() == copy.database()) return original;
  return {};
}

// It may still come back to other drawings.
void forgetOriginal(KxDbObjectId copy) {
  // To be called only after originalOf has found an original: the object and its record are taken
  // to exist.
  const KxDbObjectPointer<KxDbXrecord> record(recordOfOriginals(*liveObject<KxDbObject>(copy)),
                                              KxDb::kForWrite);
  KxArray<KxDbXrecordItem> others;
  for (const KxDbXrecordItem& item : record->items())
    if (meantBy(item).database() != copy.database()) others.append(item);
  record->setItems(others);
  if (others.isEmpty()) record->erase();
}

// An attribute does so with its reference.
bool standsInSpace(KxDbObjectId id) {
  const KxDbObjectId owner = liveObject<KxDbObject>(id)->ownerId();
  if (liveObject<KxDbBlockReference>(owner)) return standsInSpace(owner);
  const auto* block = liveObject<KxDbBlockTableRecord>(owner);
  // Only a block with a layout counts as space, so objects inside other blocks do not stand in it.
  return block && !block->getLayoutId().isNull();
}

// An attribute goes where its reference does.
bool wasChosen(KxDbObjectId id, const KxDbIdMapping& mapping) {
  const KxDbIdPair pair = mapping.compute(id);
  // A copy that is not primary counts only through a block reference that was chosen itself.
  if (!pair.isCloned || pair.isPrimary) return pair.isCloned;
  const KxDbObjectId owner = liveObject<KxDbObject>(id)->ownerId();
  return liveObject<KxDbBlockReference>(owner) && wasChosen(owner, mapping);
}

using Successors = std::map<KxDbObjectId, KxDbObjectId>;

// Of what is gone, and of what was pasted into a block and comes out of that now.
Successors successorsAmong(const KxDbIdMapping& copies) {
  Successors successors;
  const bool isSameDrawing = copies.origDb() == copies.destDb();
  for (const auto& [source, pair] : copies.pairs()) {
    if (!pair.isCloned) continue;
    const KxDbObjectId original = originalOf(pair.value);
    // Say A was cut and pasted into a block as B, and B now comes out as C. If C's record names A,
    // both A and B lead to C. emplace keeps the first entry, so of several copies of one original
    // the first in the pairs takes its place.
    if (!original.isNull() && isGone(original)) successors.emplace(original, pair.value);
    if (isSameDrawing && (!original.isNull() || isGone(source))) successors.emplace(source, pair.value);
  }
  return successors;
}

// Null while the object goes on itself.
KxDbObjectId successorOf(KxDbObjectId named, const Successors& successors) {
  auto found = successors.find(named);
  // It may have been in a block that was given up before it stood anywhere.
  if (found == successors.end() && isGone(named)) found = successors.find(originalOf(named));
  return found == successors.end() ? KxDbObjectId() : found->second;
}

void nameInstead(const KxDbIdMapping& copies, const Successors& successors) {
  for (const KxDbObjectId id : copies.destDb()->state().fields) {
    // A field that was copied itself is left as it is; the others are opened for writing only
    // where a successor is found.
    const auto* field = copies.compute(id).isCloned ? nullptr : liveObject<KxDbField>(id);
    if (!field) continue;
    for (const KxDbObjectId& named : kxdbGetFieldObjectIds(field))
      if (const KxDbObjectId successor = successorOf(named, successors); !successor.isNull())
        if (const KxDbObjectPointer<KxDbField> open(id, KxDb::kForWrite); open)
          open->nameInstead(named, successor);
  }
}

}  // namespace

void rememberNamedOriginals(const KxDbDatabase& source, const KxDbIdMapping& mapping) {
  for (const KxDbObjectId id : source.state().fields) {
    const auto* field = mapping.compute(id).isCloned ? nullptr : liveObject<KxDbField>(id);
    if (!field) continue;
    for (const KxDbObjectId& named : kxdbGetFieldObjectIds(field))
      if (wasChosen(named, mapping)) rememberOriginal(mapping.compute(named).value, named);
  }
}

void takePlacesOfOriginals(const KxDbIdMapping& copies) {
  // Kept to the end of the function, as nameInstead and forgetOriginal both open objects for
  // writing.
  const LockedLayersOpen all;
  // Has to come before any record is cleared, since the successors are found by reading them.
  const Successors successors = successorsAmong(copies);
  if (!successors.empty()) nameInstead(copies, successors);
  // A copy inside a block that is no space keeps its record, so that a later call can still tell
  // whose place it takes when it comes out.
  for (const auto& [source, pair] : copies.pairs())
    if (pair.isCloned && !originalOf(pair.value).isNull() && standsInSpace(pair.value))
      forgetOriginal(pair.value);
}
