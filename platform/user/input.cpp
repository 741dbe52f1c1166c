/*
 * Keeps a queue of mouse and keyboard events and turns them into window messages. first makes the
 * message of the foremost event but leaves it in the queue; removeFirst takes it out and only then
 * moves down_ and cursor_ on. look searches further ahead on a copy of the keys. So the stored
 * state is that after the last event removed, not after the last one queued.
 */
#include "platform/user/input.h"

#include "platform/machine/clock.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "win/time.h"

namespace {
bool isMouse(UINT message) { return message >= WM_MOUSEMOVE && message <= WM_MOUSEWHEEL; }
}  // namespace

// Events that are still waiting count, so a button pushed after moveTo is pushed at the new place.
POINT Input::lastCursor() const { return events_.empty() ? cursor_ : events_.back().cursor; }

void Input::push(UINT message, int code, bool isSecondClick) {
  events_.push_back({message, code, lastCursor(), isSecondClick});
}

void Input::moveTo(const POINT& at) { events_.push_back({WM_MOUSEMOVE, 0, at}); }

void Input::click(const POINT& at) {
  moveTo(at);
  push(WM_LBUTTONDOWN);
  push(WM_LBUTTONUP);
}

// The order matters: a capture takes all mouse events, and a second click goes to the window of
// the first even if another lies under the cursor by now. Keys go to the focus, or else to the
// main window.
HWND Input::target(const Event& event) const {
  const Windows& windows = machine_.windows;
  if (isMouse(event.message) && windows.capture) return windows.capture;
  if (event.isSecondClick && IsWindow(clicked_)) return clicked_;
  if (isMouse(event.message)) return windows.at(event.cursor);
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
    case WM_MBUTTONDBLCLK:
    case WM_MBUTTONUP:
      return set(VK_MBUTTON, event.message != WM_MBUTTONUP);
    default:
      return;
  }
}

// Events without a window are dropped through removeFirst, so that their keys and cursor still
// count.
std::optional<MSG> Input::first() {
  while (!events_.empty() && !target(events_.front())) removeFirst();
  if (events_.empty()) return std::nullopt;
  const Event& event = events_.front();
  // A copy, because the event stays in the queue and would otherwise be applied again by
  // removeFirst.
  Keys down = down_;
  apply(event, down);
  const MSG message = messageOf(event, target(event), down);
  // Kept for a second click, which target sends to this window as long as it exists.
  if (event.message == WM_LBUTTONDOWN || event.message == WM_MBUTTONDOWN) clicked_ = message.hwnd;
  return message;
}

std::optional<MSG> Input::look(const std::function<bool(const MSG& message)>& isWanted) const {
  Keys down = down_;
  for (const Event& event : events_) {
    // Applied before the window is checked, so that each message sees the keys as they are at its
    // turn, even after events that reach no window.
    apply(event, down);
    const HWND window = target(event);
    if (!window) continue;
    if (const MSG message = messageOf(event, window, down); isWanted(message)) return message;
  }
  return std::nullopt;
}

MSG Input::messageOf(const Event& event, HWND window, const Keys& down) const {
  MSG message{window, event.message, 0, 0, GetTickCount(), event.cursor};
  if (isMouse(event.message)) {
    const auto flag = [&](int code, WPARAM bit) { return down[static_cast<std::size_t>(code)] ? bit : 0; };
    // The low word holds the buttons and keys that are down, the high word the event's code, as a
    // wheel message has its distance there.
    message.wParam = flag(VK_LBUTTON, MK_LBUTTON) | flag(VK_RBUTTON, MK_RBUTTON) |
                     flag(VK_MBUTTON, MK_MBUTTON) | flag(VK_SHIFT, MK_SHIFT) | flag(VK_CONTROL, MK_CONTROL) |
                     MAKEWPARAM(0, event.code);
    POINT at = event.cursor;
    // Wheel messages carry screen coordinates, the other mouse messages those of the window.
    if (event.message != WM_MOUSEWHEEL) ScreenToClient(message.hwnd, &at);
    message.lParam = MAKELPARAM(at.x, at.y);
    return message;
  }
  message.wParam = static_cast<WPARAM>(event.code);
  if (event.message == WM_CHAR) return message;
  const bool isUp = event.message == WM_KEYUP;
  // When Alt itself is released it is no longer down here, hence the look at the code. Alt
  // together with Ctrl is AltGr, which types characters and makes no system keys.
  const bool withAlt = (down[VK_MENU] || event.code == VK_MENU) && !down[VK_CONTROL];
  if (withAlt) message.message = isUp ? WM_SYSKEYUP : WM_SYSKEYDOWN;
  // The repeat count is 1. In the high word 0xC000 says that the key was down and is released now,
  // and 0x2000 that Alt is held.
  message.lParam = MAKELPARAM(1, (isUp ? 0xC000 : 0) | (withAlt ? 0x2000 : 0));
  return message;
}

void Input::awaitRest(HWND window, std::int64_t milliseconds) {
  resting_ = {window, machine_.clock.now() + milliseconds};
}

// Nothing is cleared here, so once due, the message comes at every call until the rest is
// forgotten, as when a mouse move is removed.
std::optional<MSG> Input::rest() const {
  if (!resting_ || resting_->due > machine_.clock.now() || !IsWindow(resting_->window)) return std::nullopt;
  POINT at = cursor_;
  ScreenToClient(resting_->window, &at);
  return MSG{resting_->window, WM_MOUSEHOVER, 0, MAKELPARAM(at.x, at.y), GetTickCount(), cursor_};
}

// The queue must not be empty. The event is read for keys and cursor before it goes.
void Input::removeFirst() {
  if (events_.front().message == WM_MOUSEMOVE) forgetRest();
  apply(events_.front(), down_);
  cursor_ = events_.front().cursor;
  events_.pop_front();
}

// Only the highest bit is set, which makes the result negative while the key is down; the lowest
// bit, for toggled keys, stays 0.
std::int16_t GetKeyState(int key) {
  return Machine::current().input.isDown(key) ? std::int16_t{-32768} : std::int16_t{0};
}
std::int16_t GetAsyncKeyState(int key) { return GetKeyState(key); }

BOOL GetCursorPos(POINT* point) {
  *point = Machine::current().input.cursor();
  return TRUE;
}
