#include "host/kxdb/copied_groups.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/clone.h"
#include "kxdb/dictionary.h"
#include "kxdb/group.h"

namespace {

KxArray<KxDbObjectId> copiesOf(const KxDbGroup& group, const KxDbIdMapping& copies) {
  KxArray<KxDbObjectId> copied;
  for (const KxDbObjectId& member : group.allEntityIds()) {
    const KxDbIdPair pair = copies.compute(member);
    if (!pair.isCloned) return KxArray<KxDbObjectId>();
    copied.append(pair.value);
  }
  return copied;
}

}  // namespace

void groupCopies(const KxDbDatabase& drawing, const KxDbIdMapping& copies) {
  const KxDbObjectId id = namedDictionary(drawing, kGroups);
  const auto* present = liveObject<KxDbDictionary>(id);
  if (!present) return;
  int number = 1;
  const auto entries = present->entries();
  for (const KxDbDictionaryEntry& entry : entries) {
    const auto* group = liveObject<KxDbGroup>(entry.id);
    const KxArray<KxDbObjectId> members = group ? copiesOf(*group, copies) : KxArray<KxDbObjectId>();
    if (members.isEmpty()) continue;
    const KxDbObjectPointer<KxDbDictionary> groups(id, KxDb::kForWrite);
    if (!groups) return;
    KxString name;
    do name.format(L"*A%d", number++);
    while (groups->has(name));
    const KxDbObjectPointer<KxDbGroup> made(new KxDbGroup);
    made->setSelectable(group->isSelectable());
    for (const KxDbObjectId& member : members) made->append(member);
    groups->setAt(name, made.get());
  }
}
