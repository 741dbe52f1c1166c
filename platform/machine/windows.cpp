#include "platform/machine/windows.h"

#include "platform/controls/control.h"
#include "platform/machine/machine.h"

namespace {
constexpr const wchar_t* kWindow = L"window";
}

LRESULT classProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
  const auto window = Machine::current().windows.find(handle);
  return window && window->control ? window->control->handle(message, wParam, lParam)
                                   : DefWindowProcW(handle, message, wParam, lParam);
}

HWND Windows::create(Window window) {
  const HWND handle = reinterpret_cast<HWND>(++lastHandle_);
  window.handle = handle;
  if (const auto parent = find(window.parent)) parent->children.push_back(handle);
  const auto made = windows_[handle] = std::make_shared<Window>(std::move(window));
  made->control = makeControl(*made);
  Machine::current().ledger.take(kWindow);
  SendMessageW(handle, WM_CREATE, 0, 0);
  return handle;
}

std::shared_ptr<Window> Windows::find(HWND window) const {
  const auto found = windows_.find(window);
  return found == windows_.end() ? nullptr : found->second;
}

void Windows::forget(HWND window) {
  const auto found = find(window);
  if (!found) return;
  if (const auto parent = find(found->parent)) std::erase(parent->children, window);
  windows_.erase(window);
  Machine::current().ledger.give(kWindow);
}
