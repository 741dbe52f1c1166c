/*
 * Holds the state of one running edit and ties its parts together: the model, the transient
 * drawing, the panel, the observers and the helper windows. The session registers itself with its
 * controller when built and withdraws when destroyed. show brings up the display, and from then on
 * changes to the model arrive in refreshAfterChange, which redraws and tells the observers.
 * Several parts are optional, so most methods that use them test for them first.
 */
#include "text/editor/session.h"

#include "access/variables.h"
#include "kxcore/main_frame.h"
#include "text/commands/service/editor_service.h"
#include "text/editor/find_replace.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/paste_window.h"
#include "text/editor/spelling.h"
#include "text/editor/text_lines.h"
#include "text/view/composition.h"
#include "text/view/find_replace_dialog.h"
#include "text/view/icon_mark.h"
#include "text/view/inplace_transient.h"
#include "text/view/input_session.h"
#include "text/view/panel.h"
#include "win/keys.h"
#include "win/user_settings.h"
#include "win/window.h"

namespace {
constexpr UINT kBlinkTime = 600;
}

// The blink time applies beyond this window, so the former one is kept and put back by the
// destructor.
CaretBlinkTime::CaretBlinkTime() : before_(GetCaretBlinkTime()) { SetCaretBlinkTime(kBlinkTime); }
CaretBlinkTime::~CaretBlinkTime() { SetCaretBlinkTime(before_); }

InplaceSession::InplaceSession(KxEdInplaceTextEditor& controller, Kind sessionKind)
    : editor(controller),
      kind(sessionKind),
      drawingView(kdsw_kstxDocWnd()),
      findReplace(std::make_unique<InplaceFindReplace>(*this)) {
  editor.session_ = this;
  editor.exitCode_ = kDone;
  editor.options.loadPromptOptions();
}

InplaceSession::~InplaceSession() {
  // Comes first, so that changes reported while the parts are taken down don't refresh what is
  // already gone.
  updateSuspended = true;
  endInputSession();
  panel.reset();
  transient.reset();
  editor.options.savePromptOptions();
  // The controller outlives the session, so the values that it holds for this edit are reset, and
  // its pointer here is cleared last.
  editor.screenOffset_ = {};
  editor.backgroundColor_.reset();
  editor.backgroundMask() = {};
  editor.session_ = nullptr;
}

bool InplaceSession::isNumberingDisabled() { return editor.options.numberingDisabled; }

void InplaceSession::layoutBeforeCommit() {
  if (lines) lines->layOut();
}

void InplaceSession::expandDimensionText(KxString& contents, KxArray<KxDbField*>&, bool cutAtX) {
  if (kind == Dimension) dimensionText.expand(contents, cutAtX);
}

void InplaceSession::refreshAfterChange(bool syncAttributes) {
  // While suspended, a change is dropped here and not caught up later.
  if (updateSuspended) return;
  model->columns().updateActiveColumn();
  redraw(true);
  updateStackControl();
  if (syncAttributes) model->cursor().syncInsertionAttributes();
  notifyObservers(kEverythingChanged);
  findReplace->reset();
  display.followCaret();
}

CPasteWnd& InplaceSession::pasteWindow() {
  // Made on first use and then kept for the rest of the session.
  if (!pasteWindow_) pasteWindow_ = std::make_unique<CPasteWnd>(kxedGetKstxFrame());
  return *pasteWindow_;
}

void InplaceSession::showFindReplaceDialog() {
  if (!findDialog_) findDialog_ = std::make_unique<CFindReplaceDlg>(*this);
  // takesInputOf needs this handle to tell the dialog's messages from the editor's.
  findWindow = findDialog_->m_hWnd;
  findDialog_->open();
}

void InplaceSession::show() {
  transient->updateAll();
  checkAllSpelling(*this);
  display.updateDisplayTransform();
  if (kind != SingleLine) openPanel();
  // Lifted after the panel is open, so a refresh that has been held back can't run while the
  // display is half set up. The transient must exist before show is called.
  updateSuspended = false;
  SetFocus(drawingView);
}

void InplaceSession::openPanel() {
  panel = std::make_unique<InplacePanel>(*this);
  KxTextEditorService& service = KxTextEditorService::instance();
  // The panel is added before the service and so hears of each change first.
  observers.add(*panel);
  observers.add(service);
  service.beginSession();
}

// What lies behind the text is worked out each time that it is drawn.
void InplaceSession::updateBackground(KxGiWorldDraw*, KxGiContext*) {}

void InplaceSession::redraw(bool showCaret) {
  if (!transient) return;
  // Puts the caret into its visible phase, or a change made while it is blinked out would hide
  // where it went.
  if (showCaret) transient->caretPhase = CaretPhase::Shown;
  transient->refresh();
}

void InplaceSession::unlinkParagraphs(int first, int last) {
  if (numbering) numbering->unlinkParagraphs(first, last);
}

unsigned InplaceSession::exitCode() { return editor.exitCode(); }

void InplaceSession::updateStackControl() {
  auto* mark = transient ? transient->find<InplaceStackControl>(InplaceSlot::StackControl) : nullptr;
  // Redraws just when the mark reports a change, as this runs after each refresh.
  if (mark && mark->update()) redraw(true);
}

// The mark stays while the caret is in its paragraph, and that has a label still.
void InplaceSession::updateAutoNumberControl() {
  const auto* mark =
      transient ? transient->find<InplaceAutoNumberControl>(InplaceSlot::AutoNumberControl) : nullptr;
  const TextEditorParagraph* paragraph = mark ? model->paragraphAt(mark->paragraph) : nullptr;
  if (!numbering || !paragraph) return;
  // The selection may run backwards: from paragraph 4 to 1 it still covers a mark in paragraph 2.
  const auto [start, end] = std::minmax(model->anchor().paragraph, model->active().paragraph);
  const auto label = findListLabelEnd(*model, mark->paragraph, LabelSeparator::AnyBlank);
  // A typed label that would start a list counts as well as a paragraph that is in one.
  const bool isListed = paragraph->listState.isInList() || (label && detectAutoList(*label));
  if (mark->paragraph < start || mark->paragraph > end || !isListed) hideAutoNumberControl();
}

void InplaceSession::hideAutoNumberControl() {
  if (auto* mark =
          transient ? transient->find<InplaceAutoNumberControl>(InplaceSlot::AutoNumberControl) : nullptr)
    mark->hide();
}

bool InplaceSession::isInTable() const { return !editor.editedCell_.table.isNull(); }

bool InplaceSession::takesInputOf(HWND window) const {
  // An open dialog takes all input. Messages of the find window and its children are left to that
  // window, while the editor goes on taking the others.
  return openDialogs == 0 && !(findWindow && (window == findWindow || IsChild(findWindow, window)));
}

void InplaceSession::setActive(bool active) {
  if (kind != SingleLine) setIntegerVariable(L"TEXTEDITOR", active);
}

bool InplaceSession::hasChanges() const {
  // A single record in lines doesn't count as a change; it takes a second one, or an entry to
  // undo.
  return (undoStack && undoStack->hasEntries()) || (lines && lines->records.size() > 1);
}

bool InplaceSession::isWholeTextSelected() const {
  const auto [start, end] = std::minmax(model->anchor(), model->active());
  // A mere caret is never the whole text, not even in an empty one.
  return start != end && start == model->paragraphStartLocation(0) &&
         end.atFragment() == model->lastParagraphEnd();
}

bool InplaceSession::isPartialParagraphSelection() const {
  const auto [start, end] = std::minmax(model->anchor(), model->active());
  // A selection across paragraphs is not partial, however little of them it covers.
  if (start.paragraph != end.paragraph) return false;
  const TextEditorParagraph& paragraph = *start.getParagraph();
  const TextEditorLocation last(*model, end.paragraph, paragraph.lines.count() - 1,
                                paragraph.lastLine()->fragmentCount() - 1);
  // Partial if it starts behind the paragraph's start or ends elsewhere than at the last fragment
  // of the last line. A caret inside the text therefore counts as partial too.
  return start > model->paragraphStartLocation(start.paragraph) || end.atFragment() != last;
}

// Answers whether another typing key is already waiting while the caret is still to be followed.
// The pending mark is then cleared, so this answers true once for each time it is set.
bool InplaceSession::consumePendingKey() {
  const auto isTyping = [](WPARAM key) {
    return (key >= '0' && key <= '9') || (key >= 'A' && key <= 'Z') || (key >= 'a' && key <= 'z') ||
           key == VK_BACK || key == VK_SPACE || key == VK_DELETE;
  };
  MSG message;
  // The message is looked at and stays in the queue, so the key is still handled in its turn.
  if (!caretFollowPending || !PeekMessageW(&message, nullptr, WM_KEYDOWN, WM_KEYDOWN, PM_NOREMOVE) ||
      !isTyping(message.wParam))
    return false;
  caretFollowPending = false;
  return true;
}
