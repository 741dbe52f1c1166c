#include "platform/dialogs/template.h"

#include <algorithm>

#include "platform/controls/control.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "win/list_view.h"

namespace {

constexpr struct Kind {
  const wchar_t* className;
  DWORD style;
  int height;
} kKinds[] = {
    {L"Static", 0, 14},                                // Label
    {L"Static", SS_NOTIFY, 14},                        // Picture
    {L"Edit", WS_TABSTOP, 14},                         // Edit
    {L"Button", WS_TABSTOP | BS_PUSHBUTTON, 14},       // Push
    {L"Button", WS_TABSTOP | BS_DEFPUSHBUTTON, 14},    // DefaultPush
    {L"Button", WS_TABSTOP | BS_COMMANDLINK, 14},      // CommandLink
    {L"Button", WS_TABSTOP | BS_AUTOCHECKBOX, 14},     // Check
    {L"Button", WS_TABSTOP | BS_AUTORADIOBUTTON, 14},  // Radio
    {L"Button", BS_GROUPBOX, 14},                      // Group
    {L"ListBox", WS_TABSTOP | LBS_NOTIFY, 80},         // List
    {L"ComboBox", WS_TABSTOP | CBS_DROPDOWNLIST, 14},  // Choice
    {L"ComboBox", WS_TABSTOP | CBS_DROPDOWN, 14},      // TypeIn
    {L"SysListView32", WS_TABSTOP | LVS_REPORT, 96},   // Rows
    {L"SysTreeView32", WS_TABSTOP, 96},                // Tree
    {L"SysTabControl32", WS_TABSTOP, 14},              // Tabs
    {L"msctls_trackbar32", WS_TABSTOP, 14},            // Slider
    {L"msctls_updown32", 0, 14},                       // Spin
    {L"RichEdit20W", WS_TABSTOP | ES_MULTILINE, 56},   // RichEdit
};

constexpr int kMargin = 7, kWidth = 200, kGap = 6;

void collectControls(HWND parent, std::vector<HWND>& all) {
  const Windows& windows = Machine::current().windows;
  for (const HWND handle : windows.find(parent)->children) {
    const auto child = windows.find(handle);
    if (!(child->style & WS_CHILD)) continue;
    if (child->control || child->children.empty()) all.push_back(handle);
    if (!child->control || child->control->holdsControls()) collectControls(handle, all);
  }
}

}  // namespace

void addControls(HWND dialog, const DialogTemplate& from) {
  LONG right = 2 * kMargin + kWidth, bottom = kMargin;
  for (const ControlLine& control : from.controls) {
    const Kind& kind = kKinds[static_cast<int>(control.kind)];
    const RECT below{kMargin, bottom, kMargin + kWidth, bottom + kind.height};
    const RECT place = control.place.right ? control.place : below;
    right = std::max(right, place.right + kMargin);
    bottom = std::max(bottom, place.bottom + kGap);
    Machine::current().windows.create({.parent = dialog,
                                       .style = (WS_CHILD | WS_VISIBLE | kind.style) ^ control.style,
                                       .id = control.id,
                                       .text = control.text,
                                       .place = place,
                                       .className = kind.className});
  }
  const RECT& place = Machine::current().windows.find(dialog)->place;
  MoveWindow(dialog, place.left, place.top, right, bottom, FALSE);
}

void placeBehind(HWND window, HWND sibling) {
  std::vector<HWND>& order = Machine::current().windows.find(GetParent(window))->children;
  std::erase(order, window);
  const auto at = std::find(order.begin(), order.end(), sibling);
  order.insert(at == order.end() ? at : at + 1, window);
}

HWND wholeDialog(HWND dialog) {
  const Windows& windows = Machine::current().windows;
  for (auto at = windows.find(dialog); at && at->style & WS_CHILD;) {
    at = windows.find(at->parent);
    if (at && at->className == kDialogClass) dialog = at->handle;
  }
  return dialog;
}

std::vector<HWND> controlsOf(HWND dialog) {
  std::vector<HWND> all;
  if (IsWindow(dialog)) collectControls(dialog, all);
  return all;
}

HWND controlOf(HWND dialog, int id) {
  HWND hidden = nullptr;
  for (const HWND control : controlsOf(dialog)) {
    if (GetDlgCtrlID(control) != id) continue;
    if (IsWindowVisible(control)) return control;
    hidden = control;
  }
  return hidden;
}
