/*
 * Restores what a returning object depends on. Its hard pointers are led to usable objects, then
 * purged groups that list it come back, and then the same is done for the objects it owns. An
 * erased target is replaced by the present holder of its name, or else brought back itself.
 */
#include "host/kxdb/returned_objects.h"

#include <algorithm>
#include <vector>

#include "host/kxdb/drawings.h"
#include "host/kxdb/file/object_record.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/dictionary.h"
#include "kxdb/entity.h"
#include "kxdb/group.h"
#include "kxdb/symbol_table.h"

namespace {

// Of an object that is erased.
KxString lastName(const KxDbObject& object) {
  if (const auto* record = dynamic_cast<const KxDbSymbolTableRecord*>(&object)) return record->getName();
  // Other objects don't know their name, so it is looked up in the owner by ID. An empty result
  // makes usable leave the reference as it is.
  const auto* dictionary = liveObject<KxDbDictionary>(object.ownerId());
  if (!dictionary) return {};
  const KxArray<KxDbDictionaryEntry>& entries = ObjectAccess::entries(*dictionary);
  const auto entry = std::find_if(entries.begin(), entries.end(),
                                  [&](const auto& known) { return known.id == object.objectId(); });
  return entry == entries.end() ? KxString() : entry->name;
}

// The object itself, or the one that has its name now.
KxDbObjectId usable(KxDbObjectId id) {
  const ObjectSlot* slot = findSlot(id);
  if (!slot || slot->presence != Presence::Erased) return id;
  const auto* owner = liveObject<KxDbObject>(slot->object->ownerId());
  const KxString name = owner ? lastName(*slot->object) : KxString();
  if (name.isEmpty()) return id;
  // A namesake goes first, since bringing back the old one would give two objects the same name.
  if (const KxDbObjectId namesake = namedIn(*owner, name); !namesake.isNull()) return namesake;
  const KxDbObjectPointer<KxDbObject> purged(id, KxDb::kForWrite, true);
  if (purged) purged->erase(false);
  return id;
}

// Nothing in a member leads to its groups, which are purged once all their members are erased.
void bringBackGroupsOf(const KxDbObject& returned) {
  const auto* groups = liveObject<KxDbDictionary>(namedDictionary(*returned.database(), kGroups));
  if (!groups) return;
  // Collected first and brought back after the loop, as bringing one back may change the entries
  // being walked.
  std::vector<KxDbObjectId> purged;
  for (const KxDbDictionaryEntry& entry : ObjectAccess::entries(*groups)) {
    const ObjectSlot* slot = findSlot(entry.id);
    if (!slot || slot->presence != Presence::Erased) continue;
    const auto* group = KxDbGroup::cast(slot->object.get());
    if (group && group->allEntityIds().contains(returned.objectId())) purged.push_back(entry.id);
  }
  // The result isn't needed: where another group has the name now, the old one stays erased.
  for (const KxDbObjectId& id : purged) usable(id);
}

}  // namespace

void bringBackUsed(KxDbObject& returned) {
  ObjectRecord members(returned);
  const ObjectRecord before = members;
  members.translate([](const StoredId& reference) {
    return reference.kind == KxDbReference::HardPointer ? usable(reference.id) : reference.id;
  });
  // A layer that came back itself keeps its ID, so nothing is written. Only a namesake, with
  // another ID, makes the records differ.
  if (members != before) {
    returned.setOwnerId(returned.ownerId());  // undo needs to know it as it is now
    members.writeTo(returned);
  }
  if (returned.isKindOf(KxDbEntity::desc())) bringBackGroupsOf(returned);
  const LockedLayersOpen inside;
  for (const StoredValue& value : members.values) {
    const auto* part = std::get_if<StoredId>(&value);
    // Owned objects have references and groups of their own, so each goes through the same steps.
    if (!part || part->kind != KxDbReference::HardOwner) continue;
    if (const KxDbObjectPointer<KxDbObject> owned(part->id, KxDb::kForWrite); owned) bringBackUsed(*owned);
  }
}
