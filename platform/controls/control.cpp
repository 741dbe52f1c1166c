#include "platform/controls/control.h"

#include "strings/characters.h"

namespace {

constexpr struct {
  const wchar_t* className;
  std::shared_ptr<Control> (*make)(Window&);
} kClasses[] = {
    {L"Button", makeButton},
    {L"Edit", makeEdit},
    {L"ListBox", makeListBox},
    {L"Static", [](Window& window) { return std::make_shared<Control>(window); }},
};

}  // namespace

Control::~Control() = default;

LRESULT Control::handle(UINT message, WPARAM wParam, LPARAM lParam) {
  return DefWindowProcW(window_.handle, message, wParam, lParam);
}

std::function<void()> Control::action(std::wstring_view, const std::wstring&) { return nullptr; }

std::wstring Control::look() const { return window_.text; }

void Control::notify(UINT code) {
  SendMessageW(window_.parent, WM_COMMAND, MAKEWPARAM(window_.id, static_cast<int>(code)),
               reinterpret_cast<LPARAM>(window_.handle));
}

std::shared_ptr<Control> makeControl(Window& window) {
  for (const auto& known : kClasses)
    if (text::equalNoCase(known.className, window.className)) return known.make(window);
  return nullptr;
}
