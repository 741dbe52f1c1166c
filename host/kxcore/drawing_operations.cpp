#include "kxcore/drawing_operations.h"

#include "host/kxdb/drawing_file.h"
#include "host/kxdb/drawings.h"
#include "kxdb/block_reference.h"
#include "kxdb/clone.h"

Kstx::ErrorStatus kxedWriteDrawing(const KxDbDatabase& drawing, const KxString& path) {
  return writeDrawing(drawing, path.view());
}

// All are copied before any is moved, so that what follows others finds them.
Kstx::ErrorStatus kxedExplode(const KxDbBlockReference& reference, KxDbObjectId owner,
                              KxArray<KxDbObjectId>& parts) {
  const auto* block = liveObject<KxDbBlockTableRecord>(reference.blockTableRecord());
  if (!block) return Kstx::eNullPtr;
  const LockedLayersOpen inside;
  const KxArray<KxDbObjectId> contents = block->entityIds();
  KxDbIdMapping mapping;
  Kstx::ErrorStatus status = kxdbDeepCloneObjects(contents, owner, mapping);
  if (status != Kstx::eOk) return status;
  const KxGeMatrix3d placed = reference.blockTransform();
  for (const KxDbObjectId& id : contents) parts.append(mapping.compute(id).value);
  for (const KxDbObjectId& id : parts)
    if (status == Kstx::eOk) status = KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite)->transformBy(placed);
  if (status == Kstx::eOk) return status;
  for (const KxDbObjectId& id : parts) KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite)->erase();
  parts = KxArray<KxDbObjectId>();
  return status;
}
