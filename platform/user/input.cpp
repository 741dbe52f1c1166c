#include "platform/user/input.h"

#include <sstream>
#include <vector>

#include "platform/machine/machine.h"
#include "platform/user/key_names.h"
#include "strings/characters.h"

namespace {

constexpr struct {
  const wchar_t* verb;
  std::array<UINT, 4> messages;
} kMouseSteps[] = {
    {L"move", {WM_MOUSEMOVE}},
    {L"press", {WM_LBUTTONDOWN}},
    {L"release", {WM_LBUTTONUP}},
    {L"dblclick", {WM_LBUTTONDOWN, WM_LBUTTONUP, WM_LBUTTONDBLCLK, WM_LBUTTONUP}},
    {L"rpress", {WM_RBUTTONDOWN}},
    {L"rrelease", {WM_RBUTTONUP}},
    {L"mpress", {WM_MBUTTONDOWN}},
    {L"mrelease", {WM_MBUTTONUP}},
};

bool isMouse(UINT message) { return message >= WM_MOUSEMOVE && message <= WM_MOUSEWHEEL; }

// Takes "ctrl+", "shift+" and "alt+" off the front and answers their keys.
std::vector<int> takeModifiers(std::wstring_view& argument) {
  std::vector<int> keys;
  while (true) {
    const std::size_t plus = argument.find(L'+');
    if (plus == 0 || plus >= argument.size() - 1) return keys;
    const auto code = keyCode(argument.substr(0, plus));
    if (code != VK_CONTROL && code != VK_SHIFT && code != VK_MENU) return keys;
    keys.push_back(*code);
    argument.remove_prefix(plus + 1);
  }
}

}  // namespace

bool Input::take(const Step& step) {
  std::wstring_view argument = step.argument;
  const std::vector<int> held = takeModifiers(argument);
  const std::size_t before = events_.size();
  for (const int code : held) events_.push_back({WM_KEYDOWN, code, cursor_});
  const bool isHeld = step.verb == L"keydown", isLetGo = step.verb == L"keyup";
  const auto code = step.verb == L"key" || isHeld || isLetGo ? keyCode(argument) : std::nullopt;
  if (code && !isLetGo) events_.push_back({WM_KEYDOWN, *code, cursor_});
  if (code && !isHeld) events_.push_back({WM_KEYUP, *code, cursor_});
  if (!code && !mouse(step.verb, argument)) {
    events_.resize(before);
    return false;
  }
  for (auto released = held.rbegin(); released != held.rend(); ++released)
    events_.push_back({WM_KEYUP, *released, cursor_});
  return true;
}

void Input::key(int code) {
  events_.push_back({WM_KEYDOWN, code, cursor_});
  events_.push_back({WM_KEYUP, code, cursor_});
}

bool Input::mouse(std::wstring_view verb, std::wstring_view where) {
  std::wistringstream numbers{std::wstring(where)};
  if (verb == L"wheel") {
    int notches = 0;
    if (!(numbers >> notches)) return false;
    events_.push_back({WM_MOUSEWHEEL, notches * WHEEL_DELTA, cursor_});
    return true;
  }
  for (const auto& known : kMouseSteps) {
    if (known.verb != verb) continue;
    POINT at;
    if (!(numbers >> at.x >> at.y)) return false;
    ClientToScreen(target({WM_MOUSEMOVE, 0, {}}), &at);
    if (verb != L"move" && (at.x != cursor_.x || at.y != cursor_.y)) events_.push_back({WM_MOUSEMOVE, 0, at});
    for (const UINT message : known.messages)
      if (message) events_.push_back({message, 0, at});
    return true;
  }
  return false;
}

HWND Input::target(const Event& event) const {
  const Windows& windows = machine_.windows;
  if (isMouse(event.message) && windows.capture) return windows.capture;
  return windows.focus ? windows.focus : windows.main;
}

void Input::apply(const Event& event, Keys& down) {
  const auto set = [&](int code, bool on) { down[static_cast<std::size_t>(code & 255)] = on; };
  switch (event.message) {
    case WM_KEYDOWN:
    case WM_KEYUP:
      return set(event.code, event.message == WM_KEYDOWN);
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
    case WM_LBUTTONUP:
      return set(VK_LBUTTON, event.message != WM_LBUTTONUP);
    case WM_RBUTTONDOWN:
    case WM_RBUTTONUP:
      return set(VK_RBUTTON, event.message == WM_RBUTTONDOWN);
    case WM_MBUTTONDOWN:
    case WM_MBUTTONUP:
      return set(VK_MBUTTON, event.message == WM_MBUTTONDOWN);
    default:
      return;
  }
}

std::optional<MSG> Input::first() const {
  if (events_.empty()) return std::nullopt;
  const Event& event = events_.front();
  Keys down = down_;
  apply(event, down);
  MSG message{target(event), event.message, 0, 0, GetTickCount(), event.cursor};
  if (isMouse(event.message)) {
    const auto flag = [&](int code, WPARAM bit) { return down[static_cast<std::size_t>(code)] ? bit : 0; };
    message.wParam = flag(VK_LBUTTON, MK_LBUTTON) | flag(VK_RBUTTON, MK_RBUTTON) |
                     flag(VK_MBUTTON, MK_MBUTTON) | flag(VK_SHIFT, MK_SHIFT) | flag(VK_CONTROL, MK_CONTROL) |
                     MAKEWPARAM(0, event.code);
    POINT at = event.cursor;
    if (event.message != WM_MOUSEWHEEL) ScreenToClient(message.hwnd, &at);
    message.lParam = MAKELPARAM(at.x, at.y);
    return message;
  }
  const bool isUp = event.message == WM_KEYUP;
  const bool withAlt = (down[VK_MENU] || event.code == VK_MENU) && !down[VK_CONTROL];
  if (withAlt) message.message = isUp ? WM_SYSKEYUP : WM_SYSKEYDOWN;
  message.wParam = static_cast<WPARAM>(event.code);
  message.lParam = MAKELPARAM(1, (isUp ? 0xC000 : 0) | (withAlt ? 0x2000 : 0));
  return message;
}

void Input::removeFirst() {
  apply(events_.front(), down_);
  cursor_ = events_.front().cursor;
  events_.pop_front();
}

std::int16_t GetKeyState(int key) {
  return Machine::current().input.isDown(key) ? std::int16_t{-32768} : std::int16_t{0};
}
std::int16_t GetAsyncKeyState(int key) { return GetKeyState(key); }

BOOL GetCursorPos(POINT* point) {
  *point = Machine::current().input.cursor();
  return TRUE;
}
