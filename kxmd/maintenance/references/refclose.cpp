#include "access/host_access.h"
#include "access/keyword_prompt.h"
#include "access/last_text.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "maintenance/references/refedit.h"
#include "maintenance/references/reference_checks.h"

namespace {

// A script or a program has made up its mind.
bool confirmEnd(bool saves) {
  if (!integerVariable(L"CMDACTIVE") || isScriptOrAppCommandActive()) return true;
  return confirmOnMainWindow(
      saves
          ? messageText(42927,
                        L"所有参照编辑都将被保存。\n\n-要保存对参照的修改，请单击\"确定\"。\n-要取消命令，请"
                        L"单击\"取消\"。")
          : messageText(42928,
                        L"所有参照编辑都将被放弃。\n\n-要放弃对参照的修改，请单击\"确定\"。\n-要取消命令，请"
                        L"单击\"取消\"。"));
}

}  // namespace

void cmdRefClose() {
  CVrReferenceEditManager* manager = currentReferenceEdits();
  if (!manager || refEditCommandAllowed(*manager, RefEditUse::End)) return;
  const auto answer =
      askKeyword(keywordText(10204, L"Save Discard _Save Discard"),
                 messageText(42926, L"输入选项 [保存参照修改(S)/放弃参照修改(D)] <保存参照修改>: "), L"Save");
  if (!answer) return;
  const bool saves = *answer == L"Save";
  if (!confirmEnd(saves)) return;
  // Every text that goes back counts as changed, and none of them is what the user has typed last.
  CVrReferenceEditTask& task = *manager->task(false);
  const double height = task.lastTextHeight();
  task.end(saves);
  rememberTextHeight(height);
}
