#include "kxcore/drawing_operations.h"

#include "host/kxdb/drawing_file.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/transformed_copies.h"
#include "kxcore/print.h"
#include "kxdb/block_reference.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

Kstx::ErrorStatus kxedWriteDrawing(const KxDbDatabase& drawing, const KxString& path) {
  const Kstx::ErrorStatus status = writeDrawing(drawing, path.view());
  if (status != Kstx::eOk) kxutPrintf(L"%s can't be written.\n", Machine::current().files.shown(path.view()));
  return status;
}

Kstx::ErrorStatus kxedExplode(const KxDbBlockReference& reference, KxDbObjectId owner,
                              KxArray<KxDbObjectId>& parts) {
  const auto* block = liveObject<KxDbBlockTableRecord>(reference.blockTableRecord());
  return block ? copyTransformed(block->entityIds(), owner, reference.blockTransform(), parts)
               : Kstx::eNullPtr;
}
