#include "access/complain.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/missed_pick.h"
#include "access/owned.h"
#include "access/selected_objects.h"
#include "access/xref_file.h"
#include "kxbase/status.h"
#include "kxcore/documents.h"
#include "kxcore/entity_picking.h"
#include "kxdb/block_reference.h"
#include "session/documents.h"

namespace {

void openXrefDocument(void* path) { kxDocManagerPtr()->openDocumentFile(static_cast<const wchar_t*>(path)); }

void collectXrefPaths(const KxGdsName& selection, KxArray<KxString>& paths) {
  for (const KxDbObjectId& id : objectsOf(selection)) {
    const KxDbObjectPointer<KxDbBlockReference> reference(id);
    if (!reference) continue;
    const KxDbObjectPointer<KxDbBlockTableRecord> block(reference->blockTableRecord());
    if (block && block->isFromExternalReference() && !paths.contains(block->pathName()))
      paths.append(xrefFile(*block));
  }
}

void collectFromPickfirst(KxArray<KxString>& paths) {
  const ResultBuffers references(kxutBuildList(0, L"INSERT"));
  SelectionSet selection;
  if (kxedSSGet(L"_I", nullptr, nullptr, references.get(), selection.name) == RTNORM)
    collectXrefPaths(selection.name, paths);
}

// The picked object together with everything that contains it.
void collectFromPick(const KxGdsName& picked, const KxResBuf* containers, KxArray<KxString>& paths) {
  SelectionSet selection;
  if (kxedSSAdd(&picked, nullptr, selection.name) != RTNORM) return;
  for (const KxResBuf* container = containers; container; container = container->next)
    if (container->type == RTENAME) kxedSSAdd(&container->name, &selection.name, selection.name);
  collectXrefPaths(selection.name, paths);
}

}  // namespace

void cmdXopen() {
  KxArray<KxString> paths(0, 8);
  collectFromPickfirst(paths);
  while (paths.isEmpty()) {
    KxGdsName picked;
    KxGePoint3d point;
    KxGeMatrix3d toWorld;
    KxResBuf* chain = nullptr;
    const int status = kxedNEntSelP(messageText(32301, L"选择外部参照:"), picked, point, false, toWorld,
                                    chain, KxDbBlockReference::desc());
    const ResultBuffers containers(chain);
    if (status == RTNORM) {
      collectFromPick(picked, containers.get(), paths);
      if (paths.isEmpty()) complain(messageText(32302, L"对象不是外部参照\n"));
    } else if (status != RTCAN && hasMissed()) {
      complain(messageText(32303, L"\nNo Xref selected\n"));
    } else {
      return;
    }
  }
  KxApDocManager* documents = vrDocumentServices();
  if (documents && !isLispActive())
    documents->runInApplicationContext(openXrefDocument, const_cast<wchar_t*>(paths[0].kszPtr()));
}
