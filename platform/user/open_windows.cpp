#include "platform/user/open_windows.h"

#include "platform/machine/machine.h"
#include "platform/user/steps.h"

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
    const auto action = dialogAction(window, step);
    if (!action) continue;
    const std::wstring before = dialogLook(window);
    action();
    Machine::current().pump.run();
    if (IsWindowVisible(window) && dialogLook(window) != before) show(window);
    return true;
  }
  return false;
}
