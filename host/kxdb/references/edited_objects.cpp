#include "host/kxdb/references/edited_objects.h"

#include "host/kxdb/drawings.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"

std::vector<KxDbObjectId> entitiesOf(KxDbObjectId block) {
  const auto* record = liveObject<KxDbBlockTableRecord>(block);
  const KxArray<KxDbObjectId> ids = record ? record->entityIds() : KxArray<KxDbObjectId>();
  return {ids.begin(), ids.end()};
}

std::vector<KxDbObjectId> placeCopies(const std::vector<KxDbObjectId>& ids, const KxDbIdMapping& mapping,
                                      const KxGeMatrix3d& transform) {
  std::vector<KxDbObjectId> copies;
  for (const KxDbObjectId& id : ids) {
    const KxDbObjectPointer<KxDbEntity> copy(mapping.compute(id).value, KxDb::kForWrite);
    const bool fits =
        copy && (transform == KxGeMatrix3d::kIdentity || copy->transformBy(transform) == Kstx::eOk);
    copies.push_back(fits ? copy->objectId() : KxDbObjectId());
    if (copy && !fits) copy->erase();
  }
  return copies;
}

void eraseAll(const std::vector<KxDbObjectId>& ids) {
  for (auto id = ids.rbegin(); id != ids.rend(); ++id)
    if (const KxDbObjectPointer<KxDbObject> object(*id, KxDb::kForWrite); object) object->erase();
}
