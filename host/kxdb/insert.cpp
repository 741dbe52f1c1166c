#include "host/kxdb/drawing_state.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"

namespace {

KxArray<KxDbObjectId> modelSpaceEntities(const KxDbDatabase& database) {
  const auto* space = liveObject<KxDbBlockTableRecord>(database.modelSpaceId());
  return space ? space->entityIds() : KxArray<KxDbObjectId>();
}

template <typename Change>
void changeClones(const KxDbIdMapping& mapping, Change change) {
  for (const auto& [key, pair] : mapping.pairs()) {
    const KxDbObjectPointer<KxDbEntity> clone(pair.isPrimary ? pair.value : KxDbObjectId(), KxDb::kForWrite);
    if (clone) change(*clone);
  }
}

}  // namespace

Kstx::ErrorStatus KxDbDatabase::insert(const KxGeMatrix3d& transform, KxDbDatabase* source, bool) {
  if (!source) return Kstx::eNullPtr;
  const LockedLayersOpen inside;
  KxDbIdMapping mapping;
  Kstx::ErrorStatus status = kxdbDeepCloneObjects(modelSpaceEntities(*source), modelSpaceId(), mapping);
  changeClones(mapping, [&](KxDbEntity& clone) {
    if (status == Kstx::eOk) status = clone.transformBy(transform);
  });
  if (status != Kstx::eOk) changeClones(mapping, [](KxDbEntity& clone) { clone.erase(); });
  return status;
}

Kstx::ErrorStatus KxDbDatabase::insert(KxDbObjectId& blockId, const KxString& blockName, KxDbDatabase* source,
                                       bool) {
  if (!source) return Kstx::eNullPtr;
  KxDbObjectPointer<KxDbBlockTable> blocks(symbolTableId(KxDbBlockTable::desc()), KxDb::kForWrite);
  if (!blocks) return blocks.status();
  KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
  block->setName(blockName);
  block->setOrigin(source->insbase());
  const Kstx::ErrorStatus status = blocks->add(block.get());
  if (status != Kstx::eOk) return status;
  blockId = block->objectId();
  block.close();
  blocks.close();
  KxDbIdMapping mapping;
  return kxdbDeepCloneObjects(modelSpaceEntities(*source), blockId, mapping);
}
