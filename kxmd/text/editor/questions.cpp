/*
 * Asks a yes or no question in a task dialog with a check box, and reports both the answer and
 * whether to ask again. The dialog runs modally inside an InplaceDialogScope, which lasts until
 * the answer has been read.
 */
#include "text/editor/questions.h"

#include "kstx/task_dialog.h"
#include "text/editor/session.h"
#include "win/dialog.h"
#include "win/window.h"

namespace {

class QuestionDialog final : public CKxUiTaskDialog {
 public:
  explicit QuestionDialog(const InplaceQuestion& question)
      : CKxUiTaskDialog(CWnd::FromHandle(GetActiveWindow())), checkMeansYes_(question.checkMeansYes) {
    SetWindowTitle(question.title);
    SetMainInstruction(question.instruction);
    SetVerificationCheckboxText(question.checkText);
    SetCommonButtons(kTaskYes | kTaskNo);
    SetOptions(kTaskMayCancel);
  }

 protected:
  void OnVerificationCheckboxClicked(BOOL checked) override {
    // A tick takes No away, and removing it gives No back.
    if (checkMeansYes_) SetCommonButtonOptions(checked ? kTaskNo : 0);
  }

 private:
  const bool checkMeansYes_;
};

}  // namespace

bool isConfirmed(InplaceSession& session, const InplaceQuestion& question, bool& isAsked) {
  const InplaceDialogScope input(session);
  QuestionDialog dialog(question);
  // No and cancelling leave isAsked as it was, even with the box ticked.
  if (dialog.DoModal() != IDYES) return false;
  isAsked = !dialog.GetVerificationCheckboxState();
  return true;
}
