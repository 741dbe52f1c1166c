/*
 * Keeps the table of windows from creation to removal and finds the one under a point of the
 * screen. create enters a window in the table before it makes its control and sends WM_CREATE, so
 * that handlers can already find it; forget takes it out again. The ledger is told of both under
 * the window's handle. classProcedure looks in the same table to pass a message to the window's
 * control, or to DefWindowProcW when there is none.
 */
#include "platform/machine/windows.h"

#include "afx/wnd.h"
#include "platform/controls/control.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {
constexpr const wchar_t *kWindow = L"window", *kTakenOver = L"window taken over";

// By its handle, since its object may have left it when it goes.
Ledger::Callee calleeOf(const Window& window) {
  const Ledger::Callee called =
      window.object ? Ledger::Callee(window.object) : Ledger::Callee(window.procedure);
  return {window.handle, called.code};
}
}  // namespace

LRESULT classProcedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
  const auto window = Machine::current().windows.find(handle);
  return window && window->control ? window->control->handle(message, wParam, lParam)
                                   : DefWindowProcW(handle, message, wParam, lParam);
}

HWND Windows::create(Window window) {
  // Counted up before use, so the first handle is 0x10001 and a later window has a higher one.
  // topLevel walks the table backwards and so puts the newest in front.
  const HWND handle = reinterpret_cast<HWND>(++lastHandle_);
  window.handle = handle;
  if (const auto parent = find(window.parent)) parent->children.push_back(handle);
  const auto made = windows_[handle] = std::make_shared<Window>(std::move(window));
  made->control = makeControl(*made);
  unpainted.insert(handle);
  Machine::current().ledger.take(kWindow, calleeOf(*made));
  SendMessageW(handle, WM_CREATE, 0, 0);
  return handle;
}

std::shared_ptr<Window> Windows::find(HWND window) const {
  const auto found = windows_.find(window);
  return found == windows_.end() ? nullptr : found->second;
}

std::vector<HWND> Windows::topLevel() const {
  std::vector<HWND> top;
  for (auto window = windows_.rbegin(); window != windows_.rend(); ++window)
    if (!(window->second->style & WS_CHILD)) top.push_back(window->first);
  return top;
}

HWND Windows::at(const POINT& point) const {
  for (const HWND top : topLevel())
    if (const HWND found = within(*find(top), point)) return found;
  return nullptr;
}

HWND Windows::within(const Window& window, const POINT& point) const {
  RECT place;
  GetWindowRect(window.handle, &place);
  const bool isInside =
      point.x >= place.left && point.x < place.right && point.y >= place.top && point.y < place.bottom;
  // A hidden or disabled window also keeps its children out of the search, which goes on with what
  // lies behind. Right and bottom edges are outside: a place from 0 to 100 holds 99 but not 100.
  if (!isInside || !(window.style & WS_VISIBLE) || window.style & WS_DISABLED) return nullptr;
  for (const HWND child : window.children) {
    const auto inner = find(child);
    // Owned windows are listed here too, but at reaches them through topLevel.
    if (!(inner->style & WS_CHILD)) continue;
    if (const HWND found = within(*inner, point)) return found;
  }
  return window.handle;
}

void Windows::forget(HWND window) {
  const auto found = find(window);
  if (!found) return;
  if (const auto parent = find(found->parent)) std::erase(parent->children, window);
  // found still holds the window after this, so calleeOf can read it for the ledger.
  windows_.erase(window);
  unpainted.erase(window);
  Machine::current().ledger.disown(kTakenOver, {window, nullptr});
  Machine::current().ledger.give(kWindow, calleeOf(*found));
}

void Windows::takeOver(const Window& window) { Machine::current().ledger.own(kTakenOver, calleeOf(window)); }
