#include "win/painting.h"

#include <utility>

#include "platform/machine/device_context.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"

namespace {

constexpr const wchar_t* kWindowContext = L"window's device context";

HDC contextOf(HWND handle) {
  const auto window = Machine::current().windows.find(handle);
  if (!window) return nullptr;
  if (!window->picture) window->picture = std::make_shared<HDC__>();
  Machine::current().ledger.take(kWindowContext);
  return window->picture.get();
}

bool giveBack(HWND handle, HDC context) {
  const auto window = Machine::current().windows.find(handle);
  if (!window || !context || window->picture.get() != context) return false;
  context->release();
  Machine::current().ledger.give(kWindowContext);
  return true;
}

}  // namespace

HDC BeginPaint(HWND window, PAINTSTRUCT* paint) {
  ValidateRect(window, nullptr);
  if (const auto found = Machine::current().windows.find(window)) found->picture.reset();
  paint->hdc = contextOf(window);
  GetClientRect(window, &paint->rcPaint);
  paint->fErase = !SendMessageW(window, WM_ERASEBKGND, reinterpret_cast<WPARAM>(paint->hdc), 0);
  return paint->hdc;
}

BOOL EndPaint(HWND window, const PAINTSTRUCT* paint) { return giveBack(window, paint->hdc); }

HDC GetDC(HWND window) { return contextOf(window ? window : Machine::current().windows.main); }
int ReleaseDC(HWND window, HDC context) {
  return giveBack(window ? window : Machine::current().windows.main, context);
}

BOOL InvalidateRect(HWND window, const RECT*, BOOL) {
  if (IsWindow(window)) Machine::current().windows.unpainted.insert(window);
  return IsWindow(window);
}

BOOL RedrawWindow(HWND window, const RECT* area, void*, UINT options) {
  if (options & RDW_INVALIDATE) InvalidateRect(window, area, (options & RDW_ERASE) != 0);
  return options & RDW_UPDATENOW ? UpdateWindow(window) : IsWindow(window);
}

BOOL ValidateRect(HWND window, const RECT*) {
  Machine::current().windows.unpainted.erase(window);
  return IsWindow(window);
}

BOOL UpdateWindow(HWND window) {
  if (Machine::current().windows.unpainted.contains(window) && IsWindowVisible(window))
    SendMessageW(window, WM_PAINT, 0, 0);
  return IsWindow(window);
}
