/*
 * Writes a drawing to a file and breaks a block reference up into transformed copies of the
 * block's parts. Before copying, the new owner decides whether viewports may come along, and the
 * user is told how many were left out.
 */
#include "kxcore/drawing_operations.h"

#include "host/kxcore/complain.h"
#include "host/kxcore/without_viewports.h"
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
  // An ordinary block has no live layout and so isn't paper, just like the model.
  const auto* layout = liveObject<KxDbLayout>(block.getLayoutId());
  return layout && !layout->modelType();
}

KxArray<KxDbObjectId> partsFor(KxDbObjectId owner, const KxDbBlockTableRecord& block) {
  // An owner that is no live block counts like paper: all parts are taken. Only a live owner
  // without paper has the viewports filtered out.
  const auto* target = liveObject<KxDbBlockTableRecord>(owner);
  return !target || isPaper(*target) ? block.entityIds() : withoutViewports(block.entityIds());
}

}  // namespace

KxArray<KxDbObjectId> withoutViewports(const KxArray<KxDbObjectId>& ids) {
  KxArray<KxDbObjectId> others;
  for (const KxDbObjectId& id : ids)
    if (!liveObject<KxDbViewport>(id)) others.append(id);
  // Of 5 ids with 2 viewports, 3 are kept and 2 are reported. With none left out, nothing is
  // printed.
  const int left = ids.length() - others.length();
  if (left == 1) kxutPrintf(L"1 viewport was left out. It needs the paper of a layout.\n");
  if (left > 1) kxutPrintf(L"%d viewports were left out. They need the paper of a layout.\n", left);
  return others;
}

Kstx::ErrorStatus kxedExplode(const KxDbBlockReference& reference, KxDbObjectId owner,
                              KxArray<KxDbObjectId>& parts) {
  const auto* block = liveObject<KxDbBlockTableRecord>(reference.blockTableRecord());
  // Nothing has been copied yet at this point, so parts is still as the caller gave it.
  if (!block) return Kstx::eNullPtr;
  return copyTransformed(partsFor(owner, *block), owner, reference.blockTransform(), parts);
}
