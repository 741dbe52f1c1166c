#include "platform/user/open_windows.h"

#include <sstream>

#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/user/steps.h"
#include "strings/format.h"

namespace {

// The front one first.
std::vector<HWND> openWindows() {
  const Windows& windows = Machine::current().windows;
  std::vector<HWND> open = windows.topLevel();
  std::erase_if(open, [&](HWND window) {
    return window == windows.main || !IsWindowVisible(window) || !IsWindowEnabled(window);
  });
  return open;
}

// "!click ID x y" by the mouse itself, for a window that looks where it is. It may also name the window.
std::function<void()> mouseAction(HWND window, const Step& step) {
  std::wistringstream words(step.argument);
  int id = 0;
  POINT at;
  if (step.verb != L"click" || !(words >> id >> at.x >> at.y)) return nullptr;
  const HWND control = GetDlgCtrlID(window) == id ? window : controlOf(window, id);
  if (!IsWindowVisible(control) || !ClientToScreen(control, &at)) return nullptr;
  return [at] { Machine::current().input.click(at); };
}

// Without a place it is the middle of a picture, and of a control that is a window of its own.
std::function<void()> middleAction(HWND window, const Step& step) {
  const int id = static_cast<int>(std::wcstol(step.argument.c_str(), nullptr, 10));
  if (id == 0) return nullptr;  // a name
  const bool isOwn = GetDlgCtrlID(window) == id;
  const auto control = Machine::current().windows.find(isOwn ? window : controlOf(window, id));
  RECT area;
  if (!control || !(isOwn || control->className == L"Static") || !GetClientRect(control->handle, &area))
    return nullptr;
  return mouseAction(window, {step.verb, text::format(L"%d %d %d", id, area.right / 2, area.bottom / 2)});
}

void show(HWND window) { Machine::current().transcript.show(Channel::Dialog, dialogLook(window)); }

}  // namespace

void showOpenedWindows() {
  const Windows& windows = Machine::current().windows;
  for (const HWND handle : windows.topLevel()) {
    const auto window = windows.find(handle);
    if (!window) continue;
    const bool isNew = IsWindowVisible(handle) && !window->isSeen && handle != windows.main;
    window->isSeen = IsWindowVisible(handle);
    if (isNew) show(handle);
  }
}

bool useOpenWindow(const Step& step) {
  if (step.isTyped() || step.verb == L"tab") return false;
  for (const HWND window : openWindows()) {
    const bool isControl = Machine::current().windows.find(window)->control != nullptr;
    if (isControl && step.verb == L"close") continue;  // it goes with the window that it belongs to
    auto action = mouseAction(window, step);
    if (!action) action = middleAction(window, step);
    if (!action) action = dialogAction(window, step);
    if (!action) continue;
    const std::wstring before = dialogLook(window);
    action();
    Machine::current().pump.run();
    if (IsWindowVisible(window) && dialogLook(window) != before) show(window);
    return true;
  }
  return false;
}
