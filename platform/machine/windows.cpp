#include "platform/machine/windows.h"

#include "platform/machine/machine.h"

namespace {
constexpr const wchar_t* kWindow = L"window";
}

HWND Windows::create(Window window) {
  const HWND handle = reinterpret_cast<HWND>(++lastHandle_);
  window.handle = handle;
  if (const auto parent = find(window.parent)) parent->children.push_back(handle);
  windows_[handle] = std::make_shared<Window>(std::move(window));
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
