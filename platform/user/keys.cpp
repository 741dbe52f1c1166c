#include "platform/user/keys.h"

#include <algorithm>

#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "win/controls.h"
#include "win/dialog.h"
#include "win/keys.h"

namespace {

bool canTakeFocus(HWND control) {
  const auto window = Machine::current().windows.find(control);
  return window->style & WS_TABSTOP && IsWindowVisible(control) && IsWindowEnabled(control);
}

// The button that Enter presses: the one with the focus or else the default one.
HWND buttonOfEnter(HWND dialog, HWND focus) {
  if (SendMessageW(focus, WM_GETDLGCODE, 0, 0) & (DLGC_DEFPUSHBUTTON | DLGC_UNDEFPUSHBUTTON)) return focus;
  for (const HWND control : controlsOf(dialog))
    if (IsWindowVisible(control) && SendMessageW(control, WM_GETDLGCODE, 0, 0) & DLGC_DEFPUSHBUTTON)
      return control;
  return GetDlgItem(dialog, IDOK);
}

void press(HWND dialog, HWND button, int id) {
  if (button && !IsWindowEnabled(button)) return;
  SendMessageW(button ? GetParent(button) : dialog, WM_COMMAND,
               MAKEWPARAM(button ? GetDlgCtrlID(button) : id, BN_CLICKED), reinterpret_cast<LPARAM>(button));
}

}  // namespace

HWND GetNextDlgTabItem(HWND dialog, HWND control, BOOL previous) {
  std::vector<HWND> order = controlsOf(dialog);
  if (previous) std::reverse(order.begin(), order.end());
  const auto at = std::find(order.begin(), order.end(), control);
  if (at != order.end()) std::rotate(order.begin(), at + 1, order.end());
  const auto next = std::find_if(order.begin(), order.end(), canTakeFocus);
  return next == order.end() ? control : *next;
}

void focusNextControl(HWND dialog, bool previous) {
  const HWND next = GetNextDlgTabItem(dialog, GetFocus(), previous);
  if (next) SetFocus(next);
  if (SendMessageW(next, WM_GETDLGCODE, 0, 0) & DLGC_HASSETSEL) SendMessageW(next, EM_SETSEL, 0, -1);
}

BOOL IsDialogMessageW(HWND dialog, MSG* message) {
  const HWND focus = message->hwnd;
  dialog = wholeDialog(dialog);
  if (message->message != WM_KEYDOWN || (focus != dialog && !IsChild(dialog, focus))) return FALSE;
  if (SendMessageW(focus, WM_GETDLGCODE, message->wParam, 0) & DLGC_WANTALLKEYS) return FALSE;
  switch (message->wParam) {
    case VK_TAB:
      focusNextControl(dialog, GetKeyState(VK_SHIFT) < 0);
      return TRUE;
    case VK_RETURN:
      press(dialog, buttonOfEnter(dialog, focus), IDOK);
      return TRUE;
    case VK_ESCAPE:
      press(dialog, GetDlgItem(dialog, IDCANCEL), IDCANCEL);
      return TRUE;
    default:
      return FALSE;
  }
}
