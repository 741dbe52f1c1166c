#include "platform/user/open_windows.h"

#include <algorithm>
#include <set>
#include <sstream>

#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "platform/machine/windows.h"
#include "platform/user/input.h"
#include "platform/user/seen_look.h"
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

void show(HWND window, const std::wstring& look, const std::wstring& before, bool isText) {
  User& user = Machine::current().user;
  user.seenWindows[window] = look;
  if (isText) user.seenBesideTexts[captionOf(look)] = look;
  if (const std::wstring news = changesSince(before, look); !news.empty())
    Machine::current().transcript.show(Channel::Dialog, news);
}

bool isVisible(void* window) { return IsWindowVisible(static_cast<HWND>(window)); }

// While texts are edited, a window that opens as another one with its caption closes is the same for the
// user. So is one that comes with each text.
std::wstring seenInItsPlace(const std::wstring& look, bool isText) {
  User& user = Machine::current().user;
  if (isText && !user.wanted.isText) return user.seenBesideTexts[captionOf(look)];
  for (const auto& [window, seen] : user.seenWindows)
    if (isText && !isVisible(window) && captionOf(seen) == captionOf(look)) return seen;
  return L"";
}

// One that the user closes beside a text is shown whole again.
void forgetClosed(bool isText) {
  User& user = Machine::current().user;
  std::set<std::wstring> closed;
  for (const auto& [window, look] : user.seenWindows)
    if (!isVisible(window)) closed.insert(captionOf(look));
  std::erase_if(user.seenWindows, [](const auto& window) { return !isVisible(window.first); });
  for (const auto& [window, look] : user.seenWindows) closed.erase(captionOf(look));
  if (isText)
    for (const std::wstring& caption : closed) user.seenBesideTexts.erase(caption);
}

}  // namespace

void showOpenedWindows(bool isText) {
  const Windows& windows = Machine::current().windows;
  for (const HWND handle : windows.topLevel()) {
    const auto window = windows.find(handle);
    if (!window) continue;
    const bool isNew = IsWindowVisible(handle) && !window->isSeen && handle != windows.main;
    window->isSeen = IsWindowVisible(handle);
    if (!isNew) continue;
    const std::wstring look = dialogLook(handle);
    show(handle, look, seenInItsPlace(look, isText), isText);
  }
  forgetClosed(isText);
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
    if (IsWindowVisible(window))
      show(window, dialogLook(window), before, Machine::current().user.wanted.isText);
    return true;
  }
  return false;
}
