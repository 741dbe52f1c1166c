#include "maintenance/references/reference_checks.h"

#include <algorithm>

#include "access/complain.h"
#include "access/local_message.h"
#include "access/working_drawing.h"
#include "kstx/message_box.h"
#include "kxcore/documents.h"
#include "kxcore/main_frame.h"
#include "kxcore/print.h"
#include "kxdb/assoc_dependency.h"
#include "kxdb/associative_network.h"
#include "kxdb/database.h"
#include "kxdb/external_references.h"
#include "maintenance/references/reference_contents.h"
#include "win/dialog.h"

CVrReferenceEditManager* currentReferenceEdits() {
  KxApDocManager* documents = kxDocManagerPtr();
  return documents ? kxedReferenceEditManager(documents->currentDocument()) : nullptr;
}

bool refEditCommandAllowed(CVrReferenceEditManager& manager, RefEditUse use) {
  const CVrReferenceEditTask* task = manager.task(false);
  const bool isActive = task && task->isActive();
  if (use == RefEditUse::Begin) {
    if (!isActive) return false;
    KxString name;
    task->editedName(name);
    complain(messageText(42909, L"** 不允许使用该命令，%s 已经提取用于编辑 **\n"), name);
    return true;
  }
  if (!isActive) {
    complain(messageText(42910, L"** 不允许使用该命令，除非参照已用 REFEDIT 命令提取 **\n"));
    return true;
  }
  if (use == RefEditUse::End) return false;
  KxDbObjectId space;
  task->editedSpace(space);
  const KxDbDatabase* drawing = workingDrawing();
  if (drawing && drawing->currentSpaceId() == space) return false;
  complain(messageText(42911, L"** 不允许使用该命令，必须与参照在同一空间 **\n"));
  return true;
}

namespace {

// The first of the path, from the inside out, whose block stands for another drawing.
KxDbObjectId firstExternalBlock(const ReferencePath& path) {
  for (const KxDbObjectId& reference : path)
    if (const KxDbObjectPointer<KxDbBlockTableRecord> block(blockOf(reference));
        block && block->isFromExternalReference())
      return block->objectId();
  return {};
}

bool isConstrained(const KxDbObject& object) {
  const KxArray<KxDbObjectId> followers = object.persistentReactors();
  return std::any_of(followers.begin(), followers.end(), [](KxDbObjectId id) {
    const KxDbObjectPointer<KxDbAssocDependency> dependency(id);
    const KxRxClass* owner = dependency ? dependency->ownerId().objectClass() : nullptr;
    return owner && owner->isDerivedFrom(KxDbAssoc2dConstraintGroup::desc());
  });
}

bool hasConstraintGroups(const KxArray<KxDbObjectId>& ids) {
  return std::any_of(ids.begin(), ids.end(), [](KxDbObjectId id) {
    const KxDbObjectPointer<KxDbObject> object(id);
    return object && isConstrained(*object);
  });
}

}  // namespace

bool checkXrefEditable(const ReferencePath& path, KxString& reason) {
  reason.setEmpty();
  const KxDbObjectPointer<KxDbBlockTableRecord> block(firstExternalBlock(path));
  const KxDbDatabase* drawing = block ? block->xrefDatabase(true) : nullptr;
  if (!drawing || drawing->xrefEditEnabled()) return true;
  reason = block->getName();
  return false;
}

// A drawing that is shown inside another one is known by the outer one here.
void findXrefsToReload(const ReferencePath& path, KxString& name, KxArray<KxDbObjectId>& ids) {
  KxArray<KxDbObjectId> changed;
  ids.removeAll();
  kxdbGetXrefNeedReloadList(workingDrawing(), changed);
  for (const KxDbObjectId& reference : path) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(blockOf(reference));
    if (!block || !changed.contains(block->objectId())) continue;
    name = block->getName();
    ids.append(block->objectId());
    return;
  }
}

bool confirmConstraintsIgnored(KxDbObjectId reference) {
  KxArray<KxDbObjectId> objects;
  collectBlockObjects(reference, objects, false, Collected::All);
  if (!hasConstraintGroups(objects)) return true;
  return KxUiMessageBox2(
             messageText(42934, L"Reference Editing"),
             messageText(42935, L"Constraints are ignored and disabled while editing references."),
             messageText(42936,
                         L"The selected reference contains geometric and/or dimensional constraints, which "
                         L"are ignored when editing references."),
             MB_OKCANCEL) == IDOK;
}

void printCancelled() { kxutPrintf(messageText(42929, L"*取消*\n")); }

bool confirmOnMainWindow(const KxString& text) {
  if (MessageBoxW(kdsw_kstxMainWnd(), text, L"REFEDIT", MB_OKCANCEL | MB_ICONEXCLAMATION) == IDOK)
    return true;
  printCancelled();
  return false;
}
