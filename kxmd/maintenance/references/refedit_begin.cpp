/*
 * Gets the task for a new edit, reloads external references that have changed, filters the working
 * set and starts the edit. The commands call these functions in this order and stop at the first
 * that yields null or false. beginEdit itself checks nothing any more.
 */
#include "maintenance/references/refedit_begin.h"

#include "access/complain.h"
#include "access/local_message.h"
#include "kxbase/registry.h"
#include "kxcore/drawing_view.h"
#include "kxcore/edit_notices.h"
#include "kxcore/regeneration.h"
#include "kxdb/external_references.h"
#include "maintenance/references/reference_checks.h"
#include "maintenance/references/reference_contents.h"

CVrReferenceEditTask* taskForNewEdit() {
  CVrReferenceEditManager* manager = currentReferenceEdits();
  // A true result of refEditCommandAllowed means that the command is refused, in spite of its
  // name; hence the negation.
  return manager && !refEditCommandAllowed(*manager, RefEditUse::Begin) ? manager->task(true) : nullptr;
}

bool reloadChanged(const ReferencePath& path, bool (*confirm)(const KxString& name)) {
  KxString name;
  KxArray<KxDbObjectId> changed;
  findXrefsToReload(path, name, changed);
  // With nothing changed the user isn't asked. Otherwise both a refusal and a failed reload give
  // false.
  return changed.isEmpty() || (confirm(name) && kxdbReloadXrefs(changed, true) == Kstx::eOk);
}

bool checkWorkingSet(CVrReferenceEditTask& task, const ReferencePath& path,
                     KxArray<KxDbObjectId>& workingSet) {
  constexpr int kBlocks = 11;
  // This shortens the caller's array itself, so the test for an empty one must follow it.
  task.checkWorkingSet(workingSet, false, true);
  if (!workingSet.isEmpty()) return true;
  if (!path.isEmpty()) kxedPostRegen(kBlocks, {blockOf(path.last())});
  complain(messageText(42921, L"** 至少必须选定一个对象以编辑参照 **\n"));
  return false;
}

void beginEdit(CVrReferenceEditTask& task, const RefEditRequest& request,
               const KxArray<KxDbObjectId>& workingSet) {
  if (IKstxDrawingSurface* surface = kxedGetCurDrawingSurface()) surface->update();
  // Listeners hear of the edit before the task begins it. Without the service the edit begins all
  // the same.
  if (auto* notices = KxEdReferenceEditNotices::cast(kxrxGetService(KxEdReferenceEditNotices::kNumber)))
    notices->beforeReferenceEdit();
  task.begin(request.path, request.createUniqueNames, request.showAttributeDefinitions, request.lockOthers,
             workingSet);
}
