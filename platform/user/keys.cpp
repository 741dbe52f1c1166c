/*
 * Lets the keyboard work a dialog. IsDialogMessageW sees a message first and answers TRUE when it
 * has used it up, FALSE when it is left for the window. It asks the control with the focus,
 * through WM_GETDLGCODE, what it wants for itself; other keys move the focus, press a button,
 * choose a radio button or ask for help. Tab and marked letters follow the order that controlsOf
 * gives.
 */
#include "platform/user/keys.h"

#include <algorithm>

#include "platform/controls/control.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "strings/characters.h"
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

// A disabled button uses the key up without effect. With no button at all the dialog still gets
// the command, with the bare id, so Esc reaches a dialog that has no Cancel button.
void press(HWND dialog, HWND button, int id) {
  if (button && !IsWindowEnabled(button)) return;
  SendMessageW(button ? GetParent(button) : dialog, WM_COMMAND,
               MAKEWPARAM(button ? GetDlgCtrlID(button) : id, BN_CLICKED), reinterpret_cast<LPARAM>(button));
}

// The letter after the "&" in a control's text.
bool isMarkedWith(HWND control, wchar_t letter) {
  const std::wstring& text = Machine::current().windows.find(control)->text;
  // Steps over "&&", which is no mark: in "A && &B" the first is at 2, the search goes on at 4 and
  // finds the B. For an empty text size() - 1 wraps round to npos, which isn't below itself, so
  // the loop ends at once.
  for (std::size_t at = 0; (at = text.find(L'&', at)) < text.size() - 1; at += 2)
    if (text[at + 1] != L'&') return text::toUpper(text[at + 1]) == text::toUpper(letter);
  return false;
}

void click(HWND button) {
  SetFocus(button);
  if (const auto action = Machine::current().windows.find(button)->control->action(L"click", L"")) action();
}

// Clicks the button that is marked with the letter, or goes to what follows a label with it.
bool useMarked(HWND dialog, wchar_t letter) {
  const std::vector<HWND> all = controlsOf(dialog);
  for (auto at = all.begin(); at != all.end(); ++at) {
    if (!IsWindowVisible(*at) || !IsWindowEnabled(*at) || !isMarkedWith(*at, letter)) continue;
    // The search starts at the marked control itself; a label without WS_TABSTOP is passed over
    // for what comes after it.
    const auto next = std::find_if(at, all.end(), canTakeFocus);
    if (next == at && text::equalNoCase(Machine::current().windows.find(*at)->className, L"Button"))
      click(*at);
    else if (next != all.end())
      SetFocus(*next);
    return true;
  }
  return false;
}

// Goes on to the next radio button of the group that can be used.
bool chooseRadio(HWND focus, int step) {
  const std::vector<HWND> group = radioGroup(focus);
  const auto count = static_cast<int>(group.size());
  auto at = static_cast<int>(std::find(group.begin(), group.end(), focus) - group.begin());
  if (at == count) return false;
  // Adding count keeps the remainder from going negative: from 0 of 3, a step of -1 gives 2. The
  // walk ends only at a button that is visible and enabled, so the group must have one, if only
  // the one with the focus.
  do at = (at + step + count) % count;
  while (!IsWindowVisible(group[static_cast<std::size_t>(at)]) ||
         !IsWindowEnabled(group[static_cast<std::size_t>(at)]));
  click(group[static_cast<std::size_t>(at)]);
  return true;
}

void askForHelp(HWND control) {
  HELPINFO help;
  help.iCtrlId = GetDlgCtrlID(control);
  help.hItemHandle = control;
  GetCursorPos(&help.MousePos);
  SendMessageW(control, WM_HELP, 0, reinterpret_cast<LPARAM>(&help));
}

}  // namespace

HWND GetNextDlgTabItem(HWND dialog, HWND control, BOOL previous) {
  std::vector<HWND> order = controlsOf(dialog);
  if (previous) std::reverse(order.begin(), order.end());
  const auto at = std::find(order.begin(), order.end(), control);
  // Puts the control last and what follows it first: from B, the order A B C becomes C A B. So the
  // search wraps round and comes to the control itself only when no other will do.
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
  if (focus != dialog && !IsChild(dialog, focus)) return FALSE;
  const auto letter = static_cast<wchar_t>(message->wParam);
  // Alt with a letter works whatever the focused control wants, so this comes before it is asked.
  if (message->message == WM_SYSCHAR) return useMarked(dialog, letter);
  const LRESULT wants = SendMessageW(focus, WM_GETDLGCODE, message->wParam, 0);
  // A plain letter counts as a mark only where the control takes no characters. Space and control
  // characters are left to it.
  if (message->message == WM_CHAR)
    return !(wants & DLGC_WANTCHARS) && letter > L' ' && useMarked(dialog, letter);
  if (message->message != WM_KEYDOWN || wants & DLGC_WANTALLKEYS) return FALSE;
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
    case VK_UP:
    case VK_LEFT:
      return chooseRadio(focus, -1);
    case VK_DOWN:
    case VK_RIGHT:
      return chooseRadio(focus, 1);
    case VK_F1:
      askForHelp(focus);
      return TRUE;
    default:
      return FALSE;
  }
}
