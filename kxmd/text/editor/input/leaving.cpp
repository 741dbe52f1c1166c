#include "access/host_access.h"
#include "access/host_view.h"
#include "access/local_message.h"
#include "kstx/task_dialog.h"
#include "kxcore/drawing_view.h"
#include "kxcore/frame_services.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/text_lines.h"
#include "text/editor/visible_text.h"
#include "text/model/contents_text.h"
#include "text/view/composition.h"
#include "text/view/inplace_transient.h"
#include "text/view/input_session.h"
#include "text/view/panel.h"
#include "win/dialog.h"

// The ways out of an edit.

void InplaceSession::finishEdit(unsigned code, bool commit, bool respectOpenWindows) {
  if (respectOpenWindows && findWindow && IsWindowVisible(findWindow)) return;
  if (code != kNothingLeft && panel && panel->refusesToFinish()) return;
  endPendingInput();
  keyboard.catchUp();
  // A cell in which nothing was changed stays as it was, also where its text had gone for the first letter.
  commit = commit && !(isInTable() && !undoStack->canUndo());
  if (kind == Dimension) model->setVerticalAlignment(0);  // its stacks stand where the dimension has its text
  if (commit && numbering) numbering->removeEmptyEndOfList();
  if (commit && kind != SingleLine) model->commit();
  modified = commit;
  editor.exitCode_ = code;

  KxString contents = unescapePercentSigns(rawContents(*model->mtext()), 0);
  trimTrailingBreaks(*model, contents);
  IKstxDrawingSurface* surface = surfaceOf(currentDrawingView());
  if (surface && code != kClickedOutside && isOnlyFormatCodes(contents.view()))
    surface->refresh(nullptr, false);
  if (modified) editor.options.saveEditorOptions();
  if (inputSession) PostMessageW(drawingView, kEndInputMessage, 0, 0);
}

// The panel and the Find window could change the text that the dialog is for.
InplaceDialogScope::InplaceDialogScope(InplaceSession& session) : session_(session) {
  if (session.openDialogs++ > 0) return;
  session.observers.enable(false);
  if (session.findWindow) EnableWindow(session.findWindow, FALSE);
}
InplaceDialogScope::~InplaceDialogScope() {
  if (--session_.openDialogs > 0) return;
  session_.observers.enable(true);
  if (session_.findWindow) EnableWindow(session_.findWindow, TRUE);
}

// False when the user would rather go on.
bool InplaceSession::askToSaveChanges() {
  CKxUiTaskDialog question(CWnd::FromHandle(GetActiveWindow()));
  question.SetWindowTitle(messageText(32998, L"Mtext - Save Changes"));
  question.SetMainInstruction(messageText(32999, L"Do you want to save you text changes?"));
  question.SetVerificationCheckboxText(messageText(33000, L"Always perform as current choice"));
  question.SetCommonButtons(kTaskYes | kTaskNo | kTaskCancel);
  question.SetOptions(kTaskMayCancel);
  question.SetMainIcon(kTaskWarningIcon);
  const InplaceDialogScope dialog(*this);
  const int answer = question.DoModal();
  if (answer == IDCANCEL) return false;
  editor.options.saveChanges = answer == IDYES;
  editor.options.promptSave = !question.GetVerificationCheckboxState();
  return true;
}

// A single-line text is left as it was. The texts that were typed in a row stay, but for the line of the
// caret.
void InplaceSession::leaveLines(Exit exit) {
  const TextEditorLocation caret = model->anchor();
  const bool keepsOthers =
      lines->isTextEntry && model->isSelectionEmpty() && caret.paragraph == model->paragraphCount() - 1;
  if (keepsOthers) {
    caret.getLine()->fragments.remove(0, caret.getLine()->fragmentCount() - 1);
    model->setCaret(TextEditorLocation(*model, caret.paragraph));
    model->commitContents();
  }
  finishEdit(exit, keepsOthers, true);
}

void InplaceSession::leaveEdit(Exit exit) {
  if (lines && !(textOptions & kAsksToSaveText)) return leaveLines(exit);
  if (!undoStack->hasEntries()) return finishEdit(exit, false, true);
  if (findWindow && IsWindowVisible(findWindow)) return;
  if (panel && panel->refusesToFinish()) return;
  if (editor.options.promptSave && !askToSaveChanges()) {
    SetFocus(drawingView);
    return;
  }
  finishEdit(exit, editor.options.saveChanges, true);
}

bool InplaceSession::finishCell() {
  finishEdit(kFinishedWithKey, true, false);
  return editor.exitCode() == kFinishedWithKey;
}

void InplaceSession::runInput() {
  inputSession = std::make_unique<InplaceInputSession>(*this);
  if (!viewHasOwnInput()) hostFrameServices()->runModalInput();
}

void InplaceSession::endInputSession() {
  endPendingInput();
  inputSession.reset();
}

void InplaceSession::endPendingInput() {
  if (transient) endComposition(*this);
  // Text that is still being dragged stays where it is.
  if (transient && transient->caretPhase == CaretPhase::DropPoint) transient->caretPhase = CaretPhase::Hidden;
  mouse.endMouseOperation();
  endFormatCopy(*this);
}
