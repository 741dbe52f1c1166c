#include "kxcore/drawing_operations.h"

#include "host/kxdb/drawing_file.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/transformed_copies.h"
#include "kxdb/block_reference.h"

Kstx::ErrorStatus kxedWriteDrawing(const KxDbDatabase& drawing, const KxString& path) {
  return writeDrawing(drawing, path.view());
}

Kstx::ErrorStatus kxedExplode(const KxDbBlockReference& reference, KxDbObjectId owner,
                              KxArray<KxDbObjectId>& parts) {
  const auto* block = liveObject<KxDbBlockTableRecord>(reference.blockTableRecord());
  return block ? copyTransformed(block->entityIds(), owner, reference.blockTransform(), parts)
               : Kstx::eNullPtr;
}
