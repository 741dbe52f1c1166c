/*
 * Rebuilds groups for copied objects. The owner of the originals leads to the dictionary with
 * their groups; a group whose members were all copied gets a counterpart in the dictionary of the
 * new owner. Spaces share the dictionary of the drawing, while a block has one in its extension
 * dictionary, made when first needed.
 */
#include "host/kxdb/copied_groups.h"

#include <algorithm>

#include "host/kxdb/drawings.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/group.h"

namespace {

bool isSpace(const KxDbBlockTableRecord& block) { return !block.getLayoutId().isNull(); }

// A drawing lists the groups of its spaces. Those inside a block belong to that, and go with it.
KxDbObjectId groupsIn(KxDbObjectId owner) {
  // Null for an owner that is no live block, and for a block without groups.
  const auto* block = liveObject<KxDbBlockTableRecord>(owner);
  if (!block) return {};
  return isSpace(*block) ? namedDictionary(*owner.database(), kGroups)
                         : entryOf(block->extensionDictionary(), kGroups);
}

KxDbObjectId makeGroupsIn(KxDbObjectId owner) {
  const KxDbObjectId present = groupsIn(owner);
  if (!present.isNull()) return present;
  const KxDbObjectPointer<KxDbBlockTableRecord> block(owner, KxDb::kForWrite);
  // A space gets no dictionary made here: if the drawing has none, the result is null and the
  // caller gives up.
  if (!block || isSpace(*block) || block->createExtensionDictionary() != Kstx::eOk) return {};
  const KxDbObjectPointer<KxDbDictionary> extension(block->extensionDictionary(), KxDb::kForWrite);
  const KxDbObjectPointer<KxDbDictionary> groups(new KxDbDictionary);
  return extension && extension->setAt(kGroups, groups.get()) == Kstx::eOk ? groups->objectId()
                                                                           : KxDbObjectId();
}

KxDbObjectId ownerOfOriginals(const KxDbIdMapping& copies) {
  const auto& pairs = copies.pairs();
  // The first object that was asked for speaks for the rest, so the originals are expected to have
  // one owner. Null if nothing was asked for or that object is gone.
  const auto asked =
      std::find_if(pairs.begin(), pairs.end(), [](const auto& known) { return known.second.isPrimary; });
  const auto* object = asked == pairs.end() ? nullptr : liveObject<KxDbObject>(asked->first);
  return object ? object->ownerId() : KxDbObjectId();
}

KxArray<KxDbObjectId> copiesOf(const KxDbGroup& group, const KxDbIdMapping& copies) {
  KxArray<KxDbObjectId> copied;
  for (const KxDbObjectId& member : group.allEntityIds()) {
    const KxDbIdPair pair = copies.compute(member);
    // One member without a copy is enough for an empty result: of a group of three with two
    // copied, no group is made. An empty group ends the same way.
    if (!pair.isCloned) return KxArray<KxDbObjectId>();
    copied.append(pair.value);
  }
  return copied;
}

}  // namespace

void groupCopies(const KxDbIdMapping& copies, KxDbObjectId owner) {
  const auto* present = liveObject<KxDbDictionary>(groupsIn(ownerOfOriginals(copies)));
  if (!present) return;
  int number = 1;
  // Held apart from the dictionary, because copies in the same space add their groups to the very
  // dictionary that is being walked.
  const auto entries = present->entries();
  for (const KxDbDictionaryEntry& entry : entries) {
    const auto* group = liveObject<KxDbGroup>(entry.id);
    const KxArray<KxDbObjectId> members = group ? copiesOf(*group, copies) : KxArray<KxDbObjectId>();
    if (members.isEmpty()) continue;
    // Asked for only once there is a group to make, so a block gets no empty dictionary.
    const KxDbObjectPointer<KxDbDictionary> groups(makeGroupsIn(owner), KxDb::kForWrite);
    if (!groups) return;
    // The name stays where it is free, as it may be in another drawing. Otherwise *A1, *A2 and so
    // on are tried; the count goes on from group to group instead of starting again.
    KxString name = entry.name;
    while (groups->has(name)) name.format(L"*A%d", number++);
    const KxDbObjectPointer<KxDbGroup> made(new KxDbGroup);
    made->setDescription(group->description());
    made->setSelectable(group->isSelectable());
    for (const KxDbObjectId& member : members) made->append(member);
    groups->setAt(name, made.get());
  }
}
