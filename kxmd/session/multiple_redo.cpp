/*
 * Redoes several undone steps at once. The command checks that undo is available and enabled, asks
 * for a number or a keyword until it has a valid answer, then repeats single redo steps. The
 * answer is kept in count_ and lastOnly_, which redoSteps() reads.
 */
#include "access/complain.h"
#include "access/editor.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "kxbase/status.h"
#include "kxcore/general_services.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "session/undo.h"
#include "strings/characters.h"

namespace {

class CVrCmdMRedo {
 public:
  void runMredo();

 private:
  // kPrompt stands for a rejected answer and makes runMredo() ask again.
  enum State { kCancelled, kRun, kPrompt };
  static constexpr int kAll = -1;

  State askMredoCount();
  State takeKeyword();
  void redoSteps();

  const UndoHistory history_ = workingHistory();
  int count_ = 1;
  bool lastOnly_ = false;
};

void CVrCmdMRedo::runMredo() {
  // Has to come first, as redoSteps() later follows the controller pointer without a test.
  if (!history_.isReady()) return;
  if (!(undoControl() & kUndoOn)) {
    complain(L"%s", messageText(30171, L"\nREDO 和 MREDO 命令被禁用。使用 UNDO C 将其打开。"));
    return;
  }
  State state = kPrompt;
  while (state == kPrompt) state = askMredoCount();
  if (state == kRun) redoSteps();
}

CVrCmdMRedo::State CVrCmdMRedo::askMredoCount() {
  kxedInitGet(0, keywordText(10221, L"All Last _All Last"));
  // Preset to 1, so that Enter alone means one step.
  short count = 1;
  const int status = kxedGetShort(messageText(30172, L"\n输入动作数目或 [全部(A)/上一个(L)]:"), count);
  if (status == RTKWORD) return takeKeyword();
  if (status != RTNORM && status != RTNONE) return kCancelled;
  // Zero and negative numbers are refused; they also must not reach count_, where -1 means all.
  if (count < 1) {
    complain(messageText(30173, L"\n需要 1 和 32767 之间的整数, 或选项关键字。"));
    kxedEatCommandThroat();
    return kPrompt;
  }
  count_ = count;
  return kRun;
}

CVrCmdMRedo::State CVrCmdMRedo::takeKeyword() {
  wchar_t keyword[256];
  readKeywordInput(keyword);
  if (text::equalNoCase(keyword, L"All")) {
    count_ = kAll;
  } else if (text::equalNoCase(keyword, L"Last")) {
    count_ = 1;
    // Last does the same as the number 1 and differs only in the message when nothing can be
    // redone.
    lastOnly_ = true;
  } else {
    return kCancelled;
  }
  return kRun;
}

void CVrCmdMRedo::redoSteps() {
  KxEdUndoController& controller = *history_.controller;
  if (!controller.canRedo(history_.database)) {
    kxedPrompt(lastOnly_ ? messageText(30174, L"\n上一个 UNDO 操作已经重做。")
                         : messageText(30175, L"\n无操作可重做"));
    return;
  }
  // Reactors hear of the request before the first step, and get -1 when all steps are wanted.
  notifyEditorReactors([&](KxEditorReactor& reactor) { reactor.redoStepsRequested(0, count_); });
  // A positive count goes down by one each time, while -1 stays, so then only canRedo() ends the
  // loop. With 3 asked for and 2 available, it stops after two steps with 1 left.
  for (int left = count_; left != 0 && controller.canRedo(history_.database); left -= left > 0)
    controller.redoStep(history_.database);
  if (!controller.canRedo(history_.database)) kxedPrompt(messageText(30176, L"\n所有操作都已重做"));
  showUndoResult();
}

}  // namespace

void cmdMredo() { CVrCmdMRedo().runMredo(); }
