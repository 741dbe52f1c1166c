/*
 * Places buttons side by side, finds the one under the mouse and turns a press and release on it
 * into a command or a request for a menu. pressed_ links the two halves of a click and equals the
 * number of buttons when none is held. toolBarAction, used from outside by a button's id, works
 * out a point on the button and clicks there.
 */
#include "platform/controls/tool_bar.h"

#include <algorithm>

#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/machine/windows.h"
#include "platform/user/input.h"
#include "strings/format.h"

namespace {

bool isCheckable(const ToolBar::Button& button) { return button.fsStyle & BTNS_CHECK; }
// Compares the whole style, since a test for common bits would also match a plain check button.
bool isGrouped(const ToolBar::Button& button) { return button.fsStyle == BTNS_CHECKGROUP; }
constexpr int kArrowWidth = 12;
// A button that drops down as a whole has no arrow part of its own.
bool hasArrow(const ToolBar::Button& button) { return button.fsStyle == BTNS_DROPDOWN; }
bool isGap(const ToolBar::Button& button) { return button.fsStyle & BTNS_SEP; }

POINT pointOf(LPARAM position) { return {GET_X_LPARAM(position), GET_Y_LPARAM(position)}; }

}  // namespace

ToolBar::Button* ToolBar::find(UINT id) {
  const auto found = std::ranges::find_if(buttons, [&](const Button& button) {
    // Gaps are passed over even if their idCommand matches.
    return !isGap(button) && button.idCommand == static_cast<int>(id);
  });
  return found == buttons.end() ? nullptr : &*found;
}

// The index must be that of a button. Widths add up from the left, and a gap keeps its width in
// iBitmap: with buttons 24 wide, a plain one, one with an arrow and a gap of 8 reach to 24, 60 and
// 68.
RECT ToolBar::placeOf(std::size_t index) const {
  LONG left = 0;
  const auto width = [&](const Button& button) {
    return isGap(button) ? button.iBitmap : buttonSize.cx + (hasArrow(button) ? kArrowWidth : 0);
  };
  for (std::size_t i = 0; i < index; ++i) left += width(buttons[i]);
  return {left, 0, left + width(buttons[index]), buttonSize.cy};
}

// Only x is compared, and a right edge belongs to the next button. The number of buttons stands
// for none.
std::size_t ToolBar::indexAt(const POINT& at) const {
  for (std::size_t i = 0; i < buttons.size(); ++i)
    if (const RECT place = placeOf(i); at.x >= place.left && at.x < place.right) return i;
  return buttons.size();
}

LRESULT ToolBar::handle(UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_LBUTTONDOWN) return press(pointOf(lParam)), 0;
  if (message == WM_LBUTTONUP) return release(pointOf(lParam)), 0;
  return Control::handle(message, wParam, lParam);
}

void ToolBar::press(const POINT& at) {
  pressed_ = indexAt(at);
  if (pressed_ == buttons.size()) return;
  const Button& button = buttons[pressed_];
  const bool isOnArrow = hasArrow(button) && at.x >= placeOf(pressed_).right - kArrowWidth;
  // Goes on for an enabled button that drops down as a whole or was hit on its arrow. Otherwise
  // pressed_ stays set and the release decides.
  if ((!(button.fsStyle & BTNS_WHOLEDROPDOWN) && !isOnArrow) || !(button.fsState & TBSTATE_ENABLED)) return;
  pressed_ = buttons.size();  // the release may come while the menu is open
  NMTOOLBAR notice;
  notice.iItem = button.idCommand;
  notify(notice.hdr, TBN_DROPDOWN);
}

void ToolBar::release(const POINT& at) {
  const std::size_t index = indexAt(at);
  // A click needs both halves on the same button. The exchange forgets the press even when the
  // release is elsewhere.
  if (index != std::exchange(pressed_, buttons.size()) || index == buttons.size()) return;
  Button& button = buttons[index];
  if (isGap(button) || !(button.fsState & TBSTATE_ENABLED)) return;
  // Done before the command is sent, so the parent finds the new state.
  if (isCheckable(button)) check(button);
  SendMessageW(window_.parent, WM_COMMAND, MAKEWPARAM(button.idCommand, BN_CLICKED),
               reinterpret_cast<LPARAM>(window_.handle));
}

void ToolBar::check(Button& button) {
  redraw();
  if (!isGrouped(button)) {
    button.fsState ^= TBSTATE_CHECKED;
    return;
  }
  // Turns the reference into a position, so the button must be an element of buttons.
  const auto clicked = buttons.begin() + (&button - buttons.data());
  auto first = clicked, end = clicked;
  while (first != buttons.begin() && isGrouped(*(first - 1))) --first;
  while (end != buttons.end() && isGrouped(*end)) ++end;
  // A group is the unbroken row of grouped buttons around the clicked one. That one becomes
  // checked, or stays so when clicked again, and its neighbors in the row are cleared.
  for (auto at = first; at != end; ++at)
    at->fsState =
        static_cast<BYTE>(at == clicked ? at->fsState | TBSTATE_CHECKED : at->fsState & ~TBSTATE_CHECKED);
}

std::wstring ToolBar::tipOf(const Button& button) {
  NMTTDISPINFO wanted;
  wanted.hdr = {window_.handle, static_cast<std::uintptr_t>(button.idCommand), TTN_NEEDTEXT};
  SendMessageW(window_.parent, WM_NOTIFY, wanted.hdr.idFrom, reinterpret_cast<LPARAM>(&wanted));
  // When the parent leaves the tip empty, the button's own text serves.
  return *wanted.szText ? wanted.szText : button.text;
}

std::wstring ToolBar::look() const {
  std::wstring all;
  for (const Button& button : buttons) {
    if (isGap(button)) continue;
    const wchar_t* mark = button.fsState & TBSTATE_CHECKED ? L"[x] " : isCheckable(button) ? L"[ ] " : L"";
    // The text is cut at its first line break.
    all += text::format(L"%s%d %s%s%s", all.empty() ? L"" : L" | ", button.idCommand, mark,
                        button.text.substr(0, button.text.find(L'\n')),
                        button.fsState & TBSTATE_ENABLED ? L"" : L" (disabled)");
  }
  return all;
}

std::function<void()> toolBarAction(HWND window, std::wstring_view verb, int id) {
  Machine& machine = Machine::current();
  for (const HWND handle : controlsOf(window)) {
    // Controls of other kinds give null here and are passed over.
    const auto bar = std::dynamic_pointer_cast<ToolBar>(machine.windows.find(handle)->control);
    const ToolBar::Button* button =
        bar && IsWindowVisible(handle) ? bar->find(static_cast<UINT>(id)) : nullptr;
    if (!button) continue;
    // The tip is asked for now and shown when the action runs. This comes before the test for
    // enabled buttons, so disabled ones have tips too.
    if (verb == L"tip")
      return [&machine, tip = bar->tipOf(*button)] { machine.transcript.show(Channel::Dialog, tip + L"\n"); };
    const bool opens = verb == L"open" && hasArrow(*button);
    if ((verb != L"click" && !opens) || !(button->fsState & TBSTATE_ENABLED)) return nullptr;
    const RECT place = bar->placeOf(static_cast<std::size_t>(button - bar->buttons.data()));
    // Half the arrow's width from the right edge lies on the arrow. The middle misses it as long
    // as the button is wide enough: at 24 + 12 it is 18 from the right.
    const LONG fromRight = opens ? kArrowWidth / 2 : (place.right - place.left) / 2;
    POINT middle{place.right - fromRight, (place.top + place.bottom) / 2};
    ClientToScreen(handle, &middle);
    return [&machine, middle] { machine.input.click(middle); };
  }
  return nullptr;
}
