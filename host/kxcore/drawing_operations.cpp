#include "kxcore/drawing_operations.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/transformed_copies.h"
#include "kxcore/print.h"
#include "kxdb/block_reference.h"
#include "kxdb/layout.h"
#include "kxdb/viewport.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

Kstx::ErrorStatus kxedWriteDrawing(const KxDbDatabase& drawing, const KxString& path) {
  const Kstx::ErrorStatus status = writeDrawing(drawing, path.view());
  if (status != Kstx::eOk)
    kxutComplain(L"%s can't be written.\n", Machine::current().files.shown(path.view()));
  return status;
}

namespace {

bool isPaper(const KxDbBlockTableRecord& block) {
  const auto* layout = liveObject<KxDbLayout>(block.getLayoutId());
  return layout && !layout->modelType();
}

// Viewports show nothing but on the paper of a layout.
KxArray<KxDbObjectId> partsFor(KxDbObjectId owner, const KxDbBlockTableRecord& block) {
  const auto* target = liveObject<KxDbBlockTableRecord>(owner);
  if (!target || isPaper(*target)) return block.entityIds();
  KxArray<KxDbObjectId> parts;
  int left = 0;
  for (const KxDbObjectId& id : block.entityIds())
    if (liveObject<KxDbViewport>(id))
      ++left;
    else
      parts.append(id);
  if (left > 0) kxutPrintf(L"%d viewports were left out. They need the paper of a layout.\n", left);
  return parts;
}

}  // namespace

Kstx::ErrorStatus kxedExplode(const KxDbBlockReference& reference, KxDbObjectId owner,
                              KxArray<KxDbObjectId>& parts) {
  const auto* block = liveObject<KxDbBlockTableRecord>(reference.blockTableRecord());
  return block ? copyTransformed(partsFor(owner, *block), owner, reference.blockTransform(), parts)
               : Kstx::eNullPtr;
}
