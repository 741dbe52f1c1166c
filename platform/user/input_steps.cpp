/*
 * Turns one step of the user into key and mouse events at the end of the queue. The verb is tried
 * as a key first and then as a mouse step, and either is wrapped in the presses and releases of
 * the keys held with it. Places are read off the text word by word, so each read leaves the rest
 * to the next, as the two points of a drag need.
 */
#include <vector>

#include "platform/controls/rich_edit.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "platform/strings/first_word.h"
#include "platform/strings/whole_number.h"
#include "platform/user/input.h"
#include "platform/user/key_names.h"
#include "strings/characters.h"
#include "win/keys.h"

namespace {

// A message of 0 is an empty place. The third and fourth places are queued as part of a second
// click, so the order within a row matters.
constexpr struct {
  const wchar_t* verb;
  std::array<UINT, 4> messages;
} kMouseSteps[] = {
    {L"move", {}},
    {L"press", {WM_LBUTTONDOWN}},
    {L"release", {WM_LBUTTONUP}},
    {L"dblclick", {WM_LBUTTONDOWN, WM_LBUTTONUP, WM_LBUTTONDBLCLK, WM_LBUTTONUP}},
    {L"rpress", {WM_RBUTTONDOWN}},
    {L"rrelease", {WM_RBUTTONUP}},
    {L"mpress", {WM_MBUTTONDOWN}},
    {L"mrelease", {WM_MBUTTONUP}},
    {L"mdblclick", {WM_MBUTTONDOWN, WM_MBUTTONUP, WM_MBUTTONDBLCLK, WM_MBUTTONUP}},
};

constexpr int kAnyCharacter = 0xE7;  // the key of those that have none

// Where the user's positions count from. A dialog that keeps him from the main window has its own.
HWND origin(const Windows& windows) {
  if (!IsWindowEnabled(windows.main)) return GetActiveWindow();
  return windows.stage ? windows.stage : windows.main;
}

}  // namespace

bool Input::take(const Step& step) {
  // Text is taken whole before held keys are looked for, so that "ctrl+a" is typed as six
  // characters.
  if (step.verb == L"type") {
    type(step.argument);
    return true;
  }
  std::wstring_view argument = step.argument;
  const std::vector<int> held = takeHeldKeys(argument);
  const std::size_t before = events_.size();
  // For "key ctrl+home" the queue gets ctrl down, home down, home up, ctrl up; for "keydown
  // ctrl+a" the A stays down.
  for (const int code : held) push(WM_KEYDOWN, code);
  const bool isHeld = step.verb == L"keydown", isLetGo = step.verb == L"keyup";
  const auto code = step.verb == L"key" || isHeld || isLetGo ? keyCode(argument) : std::nullopt;
  if (code && !isLetGo) push(WM_KEYDOWN, *code);
  if (code && !isHeld) push(WM_KEYUP, *code);
  if (!code && !mouse(step.verb, argument)) {
    // Takes back the presses of the held keys, so that a step refused here leaves nothing in the
    // queue.
    events_.resize(before);
    return false;
  }
  for (auto released = held.rbegin(); released != held.rend(); ++released) push(WM_KEYUP, *released);
  return true;
}

void Input::key(int code) {
  push(WM_KEYDOWN, code);
  push(WM_KEYUP, code);
}

bool Input::takeTyped(const Step& step) {
  if (step.verb == L"text")
    type(step.argument);
  else if (step.verb == L"enter" || step.verb == L"esc")
    key(step.verb == L"esc" ? VK_ESCAPE : VK_RETURN);
  else
    return false;
  return true;
}

void Input::type(std::wstring_view text) {
  for (const wchar_t character : text) {
    const auto stroke = keyStroke(character);
    if (!stroke) {
      push(WM_KEYDOWN, kAnyCharacter);
      push(WM_CHAR, static_cast<int>(character));
      push(WM_KEYUP, kAnyCharacter);
      continue;
    }
    if (stroke->shift) push(WM_KEYDOWN, VK_SHIFT);
    key(stroke->code);
    if (stroke->shift) push(WM_KEYUP, VK_SHIFT);
  }
}

std::optional<POINT> Input::takePlace(std::wstring_view& where) const {
  const std::wstring_view first = text::takeWord(where);
  if (first.find(L',') != first.npos)
    return pixelOf && IsWindowEnabled(machine_.windows.main) ? pixelOf(first) : std::nullopt;
  // x has to be read before y, as each takes its word off the text.
  const auto x = text::wholeNumber(first), y = text::wholeNumber(text::takeWord(where));
  return x && y ? std::optional(POINT{*x, *y}) : std::nullopt;
}

bool Input::mouse(std::wstring_view verb, std::wstring_view where) {
  const auto takePoint = [&] {
    std::optional<POINT> at = takePlace(where);
    return at && ClientToScreen(origin(machine_.windows), &*at) ? at : std::nullopt;
  };
  if (verb == L"wheel") {
    const auto notches = text::wholeNumber(text::takeWord(where));
    if (notches) push(WM_MOUSEWHEEL, *notches * WHEEL_DELTA);
    return notches.has_value();
  }
  if (verb == L"drag") {
    const auto from = takePoint(), to = takePoint();
    if (!from || !to) return false;
    moveTo(*from);
    push(WM_LBUTTONDOWN);
    moveTo(*to);
    push(WM_LBUTTONUP);
    return true;
  }
  for (const auto& known : kMouseSteps) {
    if (known.verb != verb) continue;
    const auto at = takePoint();
    if (!at) return false;
    // Compared with where the queued events will leave the mouse, not with where it is now. A
    // press at that same point adds no move, while "move" adds one regardless.
    if (!(*at == lastCursor()) || verb == L"move") moveTo(*at);
    for (std::size_t i = 0; i < known.messages.size(); ++i)
      if (known.messages[i]) push(known.messages[i], 0, i >= 2);
    return true;
  }
  return false;
}
