/*
 * Carries window messages to the window procedures. SendMessageW calls the procedure directly on
 * the queue's own thread; from another thread it goes through the queue and waits for the answer.
 * Posted messages lie there until PeekMessageW takes them, and its caller then hands them to
 * TranslateMessage, which posts characters for key presses, and to DispatchMessageW.
 */
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/windows.h"
#include "platform/user/key_names.h"
#include "win/keys.h"
#include "win/time.h"

LRESULT SendMessageW(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
  if (!Machine::find()) return 0;
  Machine& machine = Machine::current();
  if (!machine.pump.messages.isOwnThread())
    return machine.pump.messages.send({handle, message, wParam, lParam, 0, {}});
  const auto window = machine.windows.find(handle);
  return window ? window->procedure(handle, message, wParam, lParam) : 0;
}

BOOL PostMessageW(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  MessageQueue& messages = Machine::current().pump.messages;
  if (messages.isOwnThread() && window && !IsWindow(window)) return FALSE;
  messages.post({window, message, wParam, lParam, 0, {}});
  return TRUE;
}

BOOL PeekMessageW(MSG* message, HWND window, UINT first, UINT last, UINT options) {
  Pump& pump = Machine::current().pump;
  auto next = pump.take({window, first, last}, options & PM_REMOVE);
  // The quit request is kept outside the queue and turns up only when pump.take finds nothing,
  // whatever window and range were asked for. Without PM_REMOVE it stays for the next call.
  if (!next && pump.quit) {
    next = MSG{nullptr, WM_QUIT, static_cast<WPARAM>(*pump.quit), 0, GetTickCount(), {}};
    if (options & PM_REMOVE) pump.quit.reset();
  }
  if (next) *message = *next;
  return next.has_value();
}

void PostQuitMessage(int exitCode) { Machine::current().pump.quit = exitCode; }

BOOL TranslateMessage(const MSG* message) {
  if (message->message != WM_KEYDOWN && message->message != WM_SYSKEYDOWN) return FALSE;
  // GetKeyState sets the top bit of a short for a pressed key, hence the tests for a negative
  // number.
  const wchar_t character =
      keyCharacter(static_cast<int>(message->wParam), GetKeyState(VK_SHIFT) < 0, GetKeyState(VK_CONTROL) < 0);
  if (character)
    PostMessageW(message->hwnd, message->message == WM_KEYDOWN ? WM_CHAR : WM_SYSCHAR,
                 static_cast<WPARAM>(character), message->lParam);
  return TRUE;
}

LRESULT DispatchMessageW(const MSG* message) {
  // A timer with a callback carries it in lParam, so no window procedure is called.
  if (message->message == WM_TIMER && message->lParam) {
    reinterpret_cast<TIMERPROC>(message->lParam)(message->hwnd, WM_TIMER, message->wParam, GetTickCount());
    return 0;
  }
  return SendMessageW(message->hwnd, message->message, message->wParam, message->lParam);
}
