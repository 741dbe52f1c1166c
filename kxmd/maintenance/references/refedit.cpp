/*
 * Runs REFEDIT with its dialog: the user picks a reference, chooses one of its nesting, and the
 * edit begins with objects gathered from that block. The request carries the choices from step to
 * step. Any step may end the command, and since beginEdit comes last, no edit has begun by then.
 */
#include "maintenance/references/refedit.h"

#include "access/local_message.h"
#include "access/resource_scope.h"
#include "maintenance/references/refedit_begin.h"
#include "maintenance/references/refedit_dialog.h"
#include "maintenance/references/reference_checks.h"
#include "maintenance/references/reference_contents.h"
#include "win/dialog.h"

namespace {

bool chooseReference(RefEditRequest& request) {
  if (!selectReferencePath(request.path) || !checkUniformNesting(request.path)) return false;
  // The last of the path is the outermost reference, so the dialog can offer the whole nesting and
  // not just what was picked.
  request.root = buildNestingTreeRoot(request.path.last());
  const ResourceModuleScope resources;
  return request.root && CRefEditDlg(request).DoModal() == IDOK;
}

bool confirmReloadInMessage(const KxString& name) {
  return confirmOnMainWindow(KxString().format(
      messageText(
          42932,
          L"外部参照可能已修改，必须重载：\n%s\n\n-要保存对参照的修改，请单击\"确定\"。\n-要取消命令，请"
          L"单击\"取消\"。"),
      name));
}

bool gatherWorkingSet(CVrReferenceEditTask& task, const RefEditRequest& request,
                      KxArray<KxDbObjectId>& workingSet) {
  // Automatic selection takes the objects of the block without asking. Otherwise the user selects
  // them, and the attribute definitions join the set afterwards if they are to be shown.
  if (request.selectNestedAutomatically)
    collectBlockObjects(request.path[0], workingSet, request.showAttributeDefinitions, Collected::All);
  else if (!task.selectNestedObjects(request.path, workingSet))
    return false;
  else if (request.showAttributeDefinitions)
    collectBlockObjects(request.path[0], workingSet, true, Collected::AttributeDefinitions);
  return true;
}

}  // namespace

void cmdRefEdit() {
  CVrReferenceEditTask* task = taskForNewEdit();
  RefEditRequest request;
  if (!task || !chooseReference(request)) return;
  // The user may have chosen another one of the nesting than he has picked.
  if (!checkEditableReference(request.path[0], false, false) || !checkUniformNesting(request.path)) return;
  // The reload comes before the working set is gathered, so that the set is taken from the
  // reloaded contents.
  if (!confirmConstraintsIgnored(request.path[0]) || !reloadChanged(request.path, confirmReloadInMessage))
    return;
  KxArray<KxDbObjectId> workingSet;
  if (gatherWorkingSet(*task, request, workingSet) && checkWorkingSet(*task, request.path, workingSet))
    beginEdit(*task, request, workingSet);
}
