/*
 * Sorts the host's messages into those that the running edit takes, for which the answer is true,
 * and those that go on. The hook looks first for the editor's own posted messages, then leaves
 * windows alone from which the session takes no input, and at last splits by window. The drawing
 * view yields keys, characters, composition and mouse; other windows yield the caret timer,
 * commands, and keys that are carried over to the text. A double click is remembered between
 * messages, so that the next press can count as the third.
 */
#include "text/view/message_hook.h"

#include <cstdlib>
#include <optional>
#include <utility>

#include "kstx/palette_set.h"
#include "text/commands/service/editor_service.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/view/composition.h"
#include "text/view/inplace_transient.h"
#include "text/view/input_session.h"
#include "win/keys.h"
#include "win/metrics.h"
#include "win/time.h"
#include "win/user_settings.h"
#include "win/window.h"

namespace {

struct DoubleClick {
  DWORD tick;
  int x, y;
};
// The last one, until another press or a key follows it.
std::optional<DoubleClick> lastDoubleClick;

// The remembered double click is used up whatever the answer, so one double click makes at most
// one triple. With a double-click width of 4, x may differ by 2 but not by 3. The unsigned
// difference of the ticks stays right when the counter wraps.
bool isThirdClick(int x, int y) {
  const std::optional<DoubleClick> last = std::exchange(lastDoubleClick, std::nullopt);
  return last && GetTickCount() - last->tick < GetDoubleClickTime() &&
         std::abs(x - last->x) <= GetSystemMetrics(SM_CXDOUBLECLK) / 2 &&
         std::abs(y - last->y) <= GetSystemMetrics(SM_CYDOUBLECLK) / 2;
}

// They would reach the host's own commands.
bool isUnusedFunctionKey(const MSG& message) {
  // F1 and F2 lie below the range and go on to the host.
  constexpr WPARAM kF3 = VK_F1 + 2, kF12 = VK_F1 + 11;
  return (message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN) && message.wParam >= kF3 &&
         message.wParam <= kF12;
}

// FromHandlePermanent makes no temporary object: a window that MFC doesn't know gives null, and
// the cast of null is null.
bool isPaletteSet(HWND window) {
  return dynamic_cast<CKdUiPaletteSet*>(CWnd::FromHandlePermanent(window)) != nullptr;
}

bool pressLeft(InplaceSession& session, int x, int y) {
  KxTextEditorService::instance().withdrawClaims();
  // Asked before the composition is looked at, because the call also clears the remembered double
  // click; behind the && it would be skipped.
  const bool isTriple = isThirdClick(x, y);
  return !openComposition(session) && session.mouse.onLButtonDown(x, y, isTriple);
}

bool doubleClick(InplaceSession& session, int x, int y) {
  if (openComposition(session)) return false;
  lastDoubleClick = {GetTickCount(), x, y};
  return session.mouse.onLButtonDblClk(x, y);
}

bool handleMouse(InplaceSession& session, const MSG& message) {
  const int x = GET_X_LPARAM(message.lParam), y = GET_Y_LPARAM(message.lParam);
  switch (message.message) {
    case WM_MOUSEMOVE:
      // A move with the middle button held is left to the host.
      return !openComposition(session) && !(message.wParam & MK_MBUTTON) && session.mouse.onMouseMove(x, y);
    case WM_LBUTTONDOWN:
      return pressLeft(session, x, y);
    case WM_LBUTTONUP:
      return !openComposition(session) && session.mouse.onLButtonUp(x, y);
    case WM_LBUTTONDBLCLK:
      return doubleClick(session, x, y);
    case WM_RBUTTONDOWN:
      return !openComposition(session) && session.mouse.onRButtonDown(x, y);
    default:
      // A double click of the middle button is taken without any effect.
      return message.message == WM_MBUTTONDBLCLK;
  }
}

bool handleViewMessage(InplaceSession& session, const MSG& message) {
  switch (message.message) {
    case WM_ACTIVATE:
    case WM_KILLFOCUS:
      // Posted, so that the mouse operation ends when the message comes round to
      // handleOwnMessage() and not in the midst of this one.
      PostMessageW(session.drawingView, kEndMouseMessage, 0, 0);
      return true;
    case WM_SETCURSOR:
      session.mouse.setCursorShape();
      return true;
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
      // A key between the double click and the next press makes that press a first click again.
      lastDoubleClick.reset();
      return session.keyboard.onKeyDown(static_cast<int>(message.wParam));
    case WM_KEYUP:
    case WM_SYSKEYUP:
      return message.wParam == VK_MENU && session.keyboard.onKeyUp();
    case WM_CHAR:
      // Enter, Tab and Backspace also come as characters 13, 9 and 8, but have had their turn as
      // WM_KEYDOWN.
      if (message.wParam < L' ') return false;
      session.keyboard.insertText(std::wstring(1, static_cast<wchar_t>(message.wParam)));
      return true;
    case WM_IME_STARTCOMPOSITION:
    case WM_IME_COMPOSITION:
    case WM_IME_ENDCOMPOSITION:
      return handleComposition(session, message);
    default:
      return handleMouse(session, message);
  }
}

// Between the ends of a selection there is no caret to blink.
bool blink(InplaceSession& session) {
  CaretPhase& phase = session.transient->caretPhase;
  if (!session.model->isSelectionEmpty() || phase == CaretPhase::DropPoint) return true;
  phase = phase == CaretPhase::Shown ? CaretPhase::Hidden : CaretPhase::Shown;
  session.redraw(false);
  return true;
}

// From VK_PRIOR to VK_DOWN the codes run without a break: Page Up, Page Down, End, Home and the
// four arrows.
bool isForText(WPARAM key) { return (key >= VK_PRIOR && key <= VK_DOWN) || key == VK_DELETE; }

bool pressElsewhere(InplaceSession& session, const MSG& message) {
  const bool isClaimed = session.observers.ownsWindow(message.hwnd);
  // Remembered for the WM_CHAR that follows: handleInplaceChar() leaves it to this window even if
  // the key itself has ended the claim.
  session.claimedKeyWindow = isClaimed ? message.hwnd : nullptr;
  const bool isTaken = !isClaimed && isForText(message.wParam);
  if (isTaken) {
    SetFocus(session.drawingView);
    session.keyboard.onKeyDown(static_cast<int>(message.wParam));
  }
  session.observers.afterCharInput();
  return isTaken;
}

bool handleOtherMessage(InplaceSession& session, const MSG& message) {
  switch (message.message) {
    case WM_TIMER:
      return message.wParam == kCaretTimer && blink(session);
    case WM_COMMAND:
      return session.onCommand(LOWORD(message.wParam));
    case WM_KEYDOWN:
      return pressElsewhere(session, message);
    case WM_CHAR:
      return handleInplaceChar(message);
    default:
      return false;
  }
}

// What the editor tells itself counts whatever else is open.
bool handleOwnMessage(InplaceSession& session, const MSG& message) {
  if (message.hwnd != session.drawingView) return false;
  if (message.message == kEndInputMessage)
    session.endInputSession();
  else if (message.message == kEndMouseMessage)
    session.mouse.endMouseOperation();
  else
    return false;
  return true;
}

InplaceSession* runningSession() { return KxEdInplaceTextEditor::instance().session(); }

}  // namespace

bool inplaceMessageHook(MSG* message) {
  InplaceSession* session = runningSession();
  if (!session) return false;
  // Sees each message while an edit runs, also those that the checks below leave to the host.
  session->keyboard.catchUpBefore(*message);
  if (handleOwnMessage(*session, *message)) return true;
  if (!session->takesInputOf(message->hwnd)) return false;
  if (isUnusedFunctionKey(*message)) return true;
  // WM_PAINT must go through, since Windows brings it again until the window has been painted.
  if (isPaletteSet(message->hwnd)) return message->message != WM_PAINT;
  if (message->hwnd != session->drawingView) return handleOtherMessage(*session, *message);
  return handleViewMessage(*session, *message);
}

bool inplaceAcceleratorCommand(unsigned id) {
  InplaceSession* session = runningSession();
  // No message comes with an accelerator, so the window that has the focus decides.
  const HWND focus = GetFocus();
  return session && session->takesInputOf(focus) && !session->observers.ownsWindow(focus) &&
         session->onCommand(id);
}

bool handleInplaceChar(const MSG& message) {
  InplaceSession* session = runningSession();
  if (!session || message.message != WM_CHAR || !session->takesInputOf(message.hwnd)) return false;
  if (session->claimedKeyWindow == message.hwnd || session->observers.ownsWindow(message.hwnd)) {
    session->observers.afterCharInput();
    return false;
  }
  SetFocus(session->drawingView);
  const int code = static_cast<int>(message.wParam);
  // pressElsewhere() doesn't carry these keys over, so they are played here from their characters,
  // whose codes equal the virtual keys: 8, 9, 13, 27 and 32.
  const bool isKey =
      code == VK_BACK || code == VK_TAB || code == VK_RETURN || code == VK_ESCAPE || code == VK_SPACE;
  // Another control character, such as 3 from Ctrl+C, fits neither branch and is taken without
  // effect.
  if (isKey)
    session->keyboard.onKeyDown(code);
  else if (code > L' ')
    session->keyboard.insertText(std::wstring(1, static_cast<wchar_t>(code)));
  session->observers.afterCharInput();
  return true;
}
