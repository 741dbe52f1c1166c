/*
 * Lets any thread have a function run by the thread of the main window, through a private message
 * whose parameters are the function and its data. The window procedure also hands the keyboard
 * focus on to the current drawing.
 */
#include "kxcore/main_thread.h"

#include "host/frame/main_thread.h"
#include "host/host.h"
#include "kxcore/main_frame.h"

namespace {
using Action = void (*)(void*);
constexpr UINT kCallAction = WM_USER + 900;
}  // namespace

LRESULT mainThreadProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == kCallAction) {
    reinterpret_cast<Action>(wParam)(reinterpret_cast<void*>(lParam));
    return 0;
  }
  // kdsw_kstxDocWnd needs a current host, so Host::find is asked first; without a host or a
  // drawing the focus stays here.
  const HWND drawing = message == WM_SETFOCUS && Host::find() ? kdsw_kstxDocWnd() : nullptr;
  if (drawing) SetFocus(drawing);
  return DefWindowProcW(window, message, wParam, lParam);
}

// With wait, the action has run when this returns, so data may live on the caller's stack. Without
// it, data must stay valid until the posted message is handled.
void kxExecuteMainThreadAction(void (*action)(void*), void* data, bool wait) {
  const HWND window = kdsw_kstxMainWnd();
  const auto wParam = reinterpret_cast<WPARAM>(action);
  const auto lParam = reinterpret_cast<LPARAM>(data);
  if (wait)
    SendMessageW(window, kCallAction, wParam, lParam);
  else
    PostMessageW(window, kCallAction, wParam, lParam);
}
