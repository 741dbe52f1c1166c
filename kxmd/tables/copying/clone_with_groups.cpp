/*
 * Clones entities into a block and gives their groups counterparts. deepCloneIntoSpace narrows the
 * ids to one owner, clones them, and passes the pairs of original and clone to
 * replicateGroupsForClones. That collects the copied members of each group and makes a new group
 * where the copy is complete. Any failure before or during cloning answers an empty array.
 */
#include "tables/copying/clone_with_groups.h"

#include <algorithm>

#include "access/host_access.h"
#include "kxcore/general_services.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/group.h"
#include "kxdb/named_objects.h"

namespace {

KxArray<KxDbObjectId> ofOneOwner(const KxArray<KxDbObjectId>& ids) {
  KxArray<KxDbObjectId> kept;
  KxDbObjectId owner;
  // From the back, so that the last entity that opens sets the owner. Those with another owner are
  // dropped.
  for (int i = ids.length() - 1; i >= 0; --i) {
    const KxDbObjectPointer<KxDbEntity> entity(ids[i]);
    if (!entity) continue;
    if (kept.isEmpty()) owner = entity->ownerId();
    if (entity->ownerId() == owner) kept.append(ids[i]);
  }
  const KxDbObjectPointer<KxDbBlockTableRecord> block(owner);
  if (!block || kept.length() < 2) return kept;
  // The list was gathered backwards, so it is rebuilt in the order of the block. This also leaves
  // an id that was given twice in it once.
  KxArray<KxDbObjectId> ordered;
  for (const KxDbObjectId& id : block->entityIds())
    if (kept.contains(id)) ordered.append(id);
  return ordered;
}

}  // namespace

KxArray<KxDbObjectId> deepCloneIntoSpace(const KxArray<KxDbObjectId>& ids, KxDbObjectId owner,
                                         const KxGeMatrix3d& transform) {
  if (!KxDbObjectPointer<KxDbBlockTableRecord>(owner)) return KxArray<KxDbObjectId>();
  const KxArray<KxDbObjectId> sources = ofOneOwner(ids);
  KxDbIdMapping mapping;
  if (sources.isEmpty() || kxdbDeepCloneObjects(sources, owner, mapping) != Kstx::eOk)
    return KxArray<KxDbObjectId>();
  KxArray<KxDbObjectId> clones;
  CloneMap byOriginal;
  for (const auto& [source, pair] : mapping.pairs()) {
    // The mapping also lists objects that were only referred to or that came along with their
    // owner, such as the vertices of a polyline. Only the entities that were asked for count as
    // copies.
    if (!pair.isCloned || !pair.isPrimary) continue;
    clones.append(pair.value);
    byOriginal[source] = pair.value;
  }
  // The owner lies in the same drawing as the sources, so one database serves as both source and
  // target of the groups.
  const KxDbDatabase& database = *sources[0].database();
  replicateGroupsForClones(database, database, byOriginal);
  if (transform != KxGeMatrix3d())
    for (const KxDbObjectId& id : clones)
      if (const KxDbObjectPointer<KxDbEntity> clone(id, KxDb::kForWrite); clone)
        clone->transformBy(transform);
  return clones;
}

// --- groups

namespace {

KxDbObjectId groupsOf(const KxDbDatabase& database) {
  const KxEdGeneralServices* services = hostGeneralServices();
  return services ? services->namedObjects().groupDictionary(database) : KxDbObjectId();
}

// The first free one after the last that was given out; empty when there is none.
KxString freeGroupName(const KxDbDictionary& groups, int& last) {
  constexpr int kMost = 99999;
  // With *A1 and *A2 taken, the answer is *A3 and last becomes 3, so the next search starts at 4
  // and doesn't try the earlier names again.
  for (int number = last + 1; number <= kMost; ++number) {
    const KxString name = KxString().format(L"*A%d", number);
    if (groups.has(name)) continue;
    last = number;
    return name;
  }
  return {};
}

}  // namespace

KxArray<KxDbObjectId> collectGroupsOfObject(KxDbObjectId id, const KxDbDatabase& database) {
  const KxDbObjectPointer<KxDbDictionary> groups(groupsOf(database));
  KxArray<KxDbObjectId> found;
  if (!groups) return found;
  // Each call goes through all groups of the drawing, as membership is read from the groups and
  // not from the entity.
  for (const KxDbDictionaryEntry& entry : groups->entries()) {
    const KxDbObjectPointer<KxDbGroup> group(entry.id);
    if (group && group->allEntityIds().contains(id)) found.append(entry.id);
  }
  return found;
}

void replicateGroupsForClones(const KxDbDatabase& source, const KxDbDatabase& target,
                              const CloneMap& clones) {
  // Turned round from entity to group: if entities 1 and 2 are in group G, G ends up with the
  // clones of both.
  std::map<KxDbObjectId, KxArray<KxDbObjectId>> copiedMembers;
  for (const auto& [original, clone] : clones)
    for (const KxDbObjectId& group : collectGroupsOfObject(original, source))
      copiedMembers[group].append(clone);

  int last = 0;
  for (const auto& [id, members] : copiedMembers) {
    // A group of three of which two were copied has two clones here and gets no counterpart.
    if (KxDbObjectPointer<KxDbGroup>(id)->numEntities() != members.length()) continue;
    const KxDbObjectPointer<KxDbDictionary> groups(groupsOf(target), KxDb::kForWrite);
    const KxString name = groups ? freeGroupName(*groups, last) : KxString();
    if (name.isEmpty()) continue;
    // Has to come before the clones are added, or it would also remove any reactor that the new
    // group puts on them.
    removePersistentReactors(members);
    const KxDbObjectPointer<KxDbGroup> made(new KxDbGroup);
    made->setSelectable(true);
    for (const KxDbObjectId& member : members) made->append(member);
    groups->setAt(name, made.get());
  }
}

void removePersistentReactors(const KxArray<KxDbObjectId>& ids) {
  for (const KxDbObjectId& id : ids) {
    const KxDbObjectPointer<KxDbObject> object(id, KxDb::kForWrite);
    if (!object) continue;
    for (const KxDbObjectId& reactor : object->persistentReactors()) object->removePersistentReactor(reactor);
  }
}
