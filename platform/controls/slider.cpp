/*
 * Moves a number by arrow keys or by a named action and tells the parent with scroll messages.
 * Both ways go through moveTo, which SpinButton overrides to ask the parent first. A SpinButton
 * may also take its number from the edit beside it and write it back there.
 */
#include "platform/controls/slider.h"

#include <algorithm>

#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "platform/strings/whole_number.h"
#include "strings/format.h"

LRESULT Slider::handle(UINT message, WPARAM wParam, LPARAM lParam) {
  if (message != WM_KEYDOWN) return Control::handle(message, wParam, lParam);
  // Gives 1, -1 or 0; other keys are swallowed without a move.
  const int steps = (wParam == VK_UP || wParam == VK_RIGHT) - (wParam == VK_DOWN || wParam == VK_LEFT);
  if (steps) moveTo(position + steps * step, scrollMessage());
  return 0;
}

std::function<void()> Slider::action(std::wstring_view verb, const std::wstring& argument) {
  const auto to = text::wholeNumber(argument);
  // The range may be given backwards, so its ends are sorted before the test. A number outside
  // gives no action instead of being clamped.
  const auto [least, most] = std::minmax(lowest, highest);
  if (verb != L"set" || !to || *to < least || *to > most) return nullptr;
  return [this, to] { moveTo(*to, scrollMessage()); };
}

std::wstring Slider::look() const { return text::format(L"%d of %d..%d", position, lowest, highest); }

void Slider::setPosition(int to) {
  const auto [least, most] = std::minmax(lowest, highest);
  position = std::clamp(to, least, most);
}

UINT Slider::scrollMessage() const { return window_.style & TBS_VERT ? WM_VSCROLL : WM_HSCROLL; }

void Slider::moveTo(int to, UINT message) {
  const auto tell = [&](int code) {
    // Reads position when it is called, so the messages carry the clamped value.
    SendMessageW(window_.parent, message, MAKEWPARAM(code, position),
                 reinterpret_cast<LPARAM>(window_.handle));
  };
  setPosition(to);
  tell(SB_THUMBPOSITION);
  tell(SB_ENDSCROLL);
}

UINT SpinButton::scrollMessage() const { return window_.style & UDS_HORZ ? WM_HSCROLL : WM_VSCROLL; }

int SpinButton::currentPosition() const {
  const auto edit = Machine::current().windows.find(buddy);
  // What was typed counts before the stored position, which is used when the text is no whole
  // number.
  const auto typed = edit && window_.style & UDS_SETBUDDYINT ? text::wholeNumber(edit->text) : std::nullopt;
  const auto [least, most] = std::minmax(lowest, highest);
  return std::clamp(typed.value_or(position), least, most);
}

void SpinButton::setPosition(int to) {
  Slider::setPosition(to);
  if (window_.style & UDS_SETBUDDYINT) SetWindowTextW(buddy, std::to_wstring(position).c_str());
}

void SpinButton::moveTo(int to, UINT message) {
  NMUPDOWN notice{};
  notice.iPos = currentPosition();
  notice.iDelta = to - notice.iPos;
  // The parent can refuse, or change iDelta: from 5 to 8 it is 3, and if set to 1 the move ends at
  // 6.
  if (!notify(notice.hdr, UDN_DELTAPOS)) Slider::moveTo(notice.iPos + notice.iDelta, message);
}

std::function<void()> SpinButton::action(std::wstring_view verb, const std::wstring& argument) {
  const int way = verb != L"click" ? 0 : argument == L"up" ? 1 : argument == L"down" ? -1 : 0;
  if (!way) return Slider::action(verb, argument);
  // In a range such as 100 to 0, up leads towards 0.
  const int steps = lowest <= highest ? way : -way;
  return [this, steps] { moveTo(currentPosition() + steps * step, scrollMessage()); };
}
