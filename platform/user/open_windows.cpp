#include "platform/user/open_windows.h"

#include <algorithm>
#include <sstream>

#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "platform/machine/windows.h"
#include "platform/user/input.h"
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

// "!click ID x y" by the mouse itself, for a window that looks where it is. It may also name the window.
// Without a place it is the middle of a picture, and of a control that is a window of its own.
std::function<void()> mouseAction(HWND window, const Step& step) {
  std::wistringstream words(step.argument);
  int id = 0;
  if (step.verb != L"click" || !(words >> id)) return nullptr;
  const bool isOwn = GetDlgCtrlID(window) == id;
  const HWND control = isOwn ? window : controlOf(window, id);
  POINT at;
  if (!(words >> at.x >> at.y)) {
    const auto clicked = Machine::current().windows.find(control);
    const bool hasMiddle = id != 0 && clicked && (isOwn || clicked->className == L"Static");
    RECT area;
    if (!hasMiddle || !GetClientRect(control, &area)) return nullptr;
    at = {area.right / 2, area.bottom / 2};
  }
  if (!IsWindowVisible(control) || !ClientToScreen(control, &at)) return nullptr;
  return [at] { Machine::current().input.click(at); };
}

void show(HWND window, const std::wstring& look) {
  Machine::current().user.seenWindows[window] = look;
  Machine::current().transcript.show(Channel::Dialog, look);
}

bool isVisible(void* window) { return IsWindowVisible(static_cast<HWND>(window)); }

// While texts are edited, a window that opens as another one like it closes changes nothing for the user.
bool takesPlaceOfAnother(const std::wstring& look) {
  const auto& looks = Machine::current().user.seenWindows;
  return Machine::current().user.wanted.isText &&
         std::any_of(looks.begin(), looks.end(),
                     [&](const auto& seen) { return seen.second == look && !isVisible(seen.first); });
}

}  // namespace

void showOpenedWindows() {
  const Windows& windows = Machine::current().windows;
  auto& seen = Machine::current().user.seenWindows;
  for (const HWND handle : windows.topLevel()) {
    const auto window = windows.find(handle);
    if (!window) continue;
    const bool isNew = IsWindowVisible(handle) && !window->isSeen && handle != windows.main;
    window->isSeen = IsWindowVisible(handle);
    if (!isNew) continue;
    const std::wstring look = dialogLook(handle);
    if (takesPlaceOfAnother(look))
      seen[handle] = look;
    else
      show(handle, look);
  }
  std::erase_if(seen, [](const auto& window) { return !isVisible(window.first); });
}

bool useOpenWindow(const Step& step) {
  if (step.isTyped() || step.verb == L"tab") return false;
  for (const HWND window : openWindows()) {
    const bool isControl = Machine::current().windows.find(window)->control != nullptr;
    if (isControl && step.verb == L"close") continue;  // it goes with the window that it belongs to
    auto action = mouseAction(window, step);
    if (!action) action = dialogAction(window, step);
    if (!action) continue;
    const std::wstring before = dialogLook(window);
    action();
    Machine::current().pump.run();
    if (const std::wstring look = dialogLook(window); IsWindowVisible(window) && look != before)
      show(window, look);
    return true;
  }
  return false;
}
