/*
 * Sorts the messages of the host for the table editor, where true means that a message is used up
 * and false leaves it to the host. Regeneration and dropped files come first, then a running text
 * editor takes precedence, then commands go to handleCommand, and what remains for the drawing
 * view goes to the tips and to handleViewMessage. The filter object holds the state of the mouse
 * and the edit between messages.
 */
#include "tables/editor/message_hook.h"

#include "access/host_access.h"
#include "access/variables.h"
#include "kxcore/grip_selection.h"
#include "kxcore/input_state.h"
#include "kxcore/main_frame.h"
#include "tables/editor/command_numbers.h"
#include "tables/editor/menu_state.h"
#include "tables/editor/message_filter.h"
#include "tables/editor/table_editor.h"
#include "text/editor/inplace_editor.h"
#include "win/dialog.h"
#include "win/keys.h"

namespace {

// A variable that can't be read counts as a running command, so the editor holds back.
bool isCommandActive() { return integerVariable(L"CMDACTIVE").value_or(1) != 0; }

// A text in a cell has its own editor, which has all messages then.
bool isTextEdited() {
  const KxEdInplaceTextEditor* editor = KxEdInplaceTextEditor::existing();
  return editor && editor->session();
}

bool isOfToolbar(const KxEdTableInplaceEditor& editor, HWND window) {
  const CWnd* toolbar = editor.toolbarWindow();
  return toolbar && (window == toolbar->m_hWnd || GetParent(window) == toolbar->m_hWnd);
}

// The last two ranges grow with what there is to offer. With a contentCount of 3, FirstContent + 2
// is accepted and FirstContent + 3 is not.
bool isOwnCommand(const KxEdTableInplaceEditor& editor, unsigned command) {
  return (command >= TableCommand::First && command <= TableCommand::Last) ||
         (command >= TableCommand::FirstStyle && command <= TableCommand::LastStyle) ||
         isAmong(command, TableCommand::FirstContent, editor.contentCount) ||
         isAmong(command, TableCommand::FirstInput, recentInputCount());
}

bool handleCommand(CKxTableMsgFilter& filter, KxEdTableInplaceEditor& editor, const MSG& message) {
  if (isCommandActive() || !editor.isEditing()) return false;
  const bool isFromMenu = message.message == WM_COMMAND;
  const unsigned command = LOWORD(message.wParam);
  const bool isReadOnly = command == TableCommand::OpenLinkFile;
  if (isFromMenu && command == IDCANCEL) return false;
  // GetKeyState is negative while a key is down. Ctrl+1 goes to the host from here, before the
  // line that would end the edit.
  if (vredIsPressCtrl() && GetKeyState('1') < 0) return false;
  // When a change is refused, the command still counts as handled and isn't run. Opening the link
  // file changes nothing in the table, so it skips that question.
  if (isFromMenu && isOwnCommand(editor, command))
    return (!isReadOnly && editor.refusesChange()) || editor.onCommand(command);
  if (isFromMenu && runObjectMenuCommand(editor.tableId(), command)) return true;
  // A command of the host ends the edit but leaves the table selected. Commands from the toolbar,
  // or while hasShownMenu is set, let the edit go on.
  if (!editor.hasShownMenu && !isOfToolbar(editor, message.hwnd)) filter.endTableEdit(false);
  return false;
}

bool isGripDragged() {
  CVrDocContext* context = documentViewContext();
  const CVrGripSelection* grips = context ? context->gripSelection() : nullptr;
  return grips && grips->isActive() && grips->isShown() && grips->isDragged();
}

bool handleViewMessage(CKxTableMsgFilter& filter, KxEdTableInplaceEditor& editor, const MSG& message) {
  // Comes before the tests below, since getDragCorner is still waiting for this release. If a
  // running command stopped it here, the prompt would stay unanswered.
  if (message.message == WM_LBUTTONUP && filter.isPicking) {
    filter.onLButtonUp(message);
    return false;
  }
  // A press of the left button passes even without an edit, because it may begin one.
  if (message.message != WM_LBUTTONDOWN && !filter.isEditActive) return false;
  if (isCommandActive()) {
    // A command that starts during an edit ends it and deselects the table. Dragging a grip is
    // exempt, so the edit outlasts it.
    if (filter.isEditActive && !isGripDragged()) filter.endTableEdit(true);
    return false;
  }
  switch (message.message) {
    case WM_LBUTTONDOWN:
      return filter.onLButtonDown(message);
    case WM_LBUTTONUP:
      filter.onLButtonUp(message);
      return false;
    case WM_LBUTTONDBLCLK:
      return filter.onLButtonDblClk(message);
    case WM_RBUTTONDOWN:
      filter.onRButtonDown(message);
      return true;
    case WM_MBUTTONDBLCLK:
      filter.endTableSelection();
      return false;
    case WM_KEYDOWN:
      return filter.onKeyDown(message);
    // Key messages go to the window with the focus, so the view takes it back as soon as the mouse
    // moves there.
    case WM_MOUSEMOVE:
      focusDrawingView();
      return false;
    case WM_MOUSEHOVER:
      return filter.tips.showOfEditedTable(editor,
                                           {GET_X_LPARAM(message.lParam), GET_Y_LPARAM(message.lParam)});
    default:
      return false;
  }
}

}  // namespace

bool tableMessageHook(MSG* message) {
  CKxTableMsgFilter* filter = CKxTableMsgFilter::current();
  KxEdTableInplaceEditor* editor = KxEdTableInplaceEditor::current();
  const CWnd* view = kxedGetKstxDwgView();
  if (!filter || filter->isSuspended || !editor || !view) return false;
  const bool isForView = message->hwnd == view->m_hWnd;
  // Stands before the tests for a text editor and a busy service, so queued tables are regenerated
  // in spite of either.
  if (message->message == kRegenerateTablesMessage && isForView) {
    filter->watchedTables.regenerateQueued();
    return false;
  }
  if (message->message == WM_DROPFILES) {
    if (!isCommandActive()) filter->endTableSelection();
    return false;
  }
  if (isTextEdited()) return false;
  if (message->message == WM_COMMAND || (message->message == kBeforeCommandMessage && isForView))
    return handleCommand(*filter, *editor, *message);
  // Marked even if the message goes no further, so that the next idle pass compares the editor
  // with what is still selected.
  if (message->message == WM_KEYDOWN && message->wParam == VK_ESCAPE) filter->isDirty = true;
  if (editor->isServiceBusy || !isForView) return false;
  // The tips see the message first. If track answers true, the editor doesn't get it.
  return filter->tips.track(*message) || handleViewMessage(*filter, *editor, *message);
}

void tableOnIdle() {
  if (CKxTableMsgFilter* filter = CKxTableMsgFilter::current()) filter->onIdle();
}

// A second way in for keys, past the hook. It repeats the hook's tests for suspension and running
// commands, and needs a running edit.
bool KxEdTableInplaceEditor::filterKey(const MSG& message) {
  CKxTableMsgFilter* filter = CKxTableMsgFilter::current();
  return isEditing_ && message.message == WM_KEYDOWN && filter && !filter->isSuspended &&
         !isCommandActive() && filter->onKeyDown(message);
}
