/*
 * Carries out the window calls on the machine's own window objects: tree and places, styles,
 * focus, capture and destruction. Handles are looked up anew on each call, since a message handler
 * may destroy windows in between. State is as a rule changed before the message that reports it is
 * sent, so handlers see the new state and may change it again; code after a message has to reckon
 * with that. WS_CHILD decides whether the parent is a real container or merely an owner.
 */
#include <algorithm>
#include <utility>

#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/menus.h"
#include "platform/machine/pump.h"
#include "platform/machine/timers.h"
#include "platform/machine/windows.h"
#include "platform/strings/copy_text.h"
#include "win/painting.h"

namespace {

constexpr const wchar_t* kCapture = L"mouse capture";

Windows& windows() { return Machine::current().windows; }
std::shared_ptr<Window> find(HWND window) {
  // With no machine there are no windows, and every handle counts as unknown.
  return Machine::find() ? Machine::current().windows.find(window) : nullptr;
}

POINT originOnScreen(HWND window) {
  POINT origin;
  // A child's place is relative to its parent, so places are added up to the first window without
  // WS_CHILD: a child at 10, 20 in a window at 100, 50 starts at 110, 70. An owner's place isn't
  // added.
  for (auto at = find(window); at; at = at->style & WS_CHILD ? find(at->parent) : nullptr) {
    origin.x += at->place.left;
    origin.y += at->place.top;
  }
  return origin;
}

// Whether all of a window's chain of parents have, or lack, a style.
bool wholeChain(HWND window, DWORD style, bool has) {
  auto at = find(window);
  // An unknown window fails whichever way the question is put, which also keeps SetFocus from
  // taking one.
  if (!at) return false;
  for (; at; at = at->style & WS_CHILD ? find(at->parent) : nullptr)
    if (((at->style & style) != 0) != has) return false;
  return true;
}

bool setStyle(Window& window, DWORD style, bool on) {
  const bool before = window.style & style;
  window.style = on ? window.style | style : window.style & ~style;
  return before;
}

void invalidateAll(HWND handle) {
  InvalidateRect(handle, nullptr, TRUE);
  if (const auto window = find(handle))
    for (const HWND child : window->children) invalidateAll(child);
}

void setCapture(HWND window) {
  const HWND before = std::exchange(windows().capture, window);
  if (before == window) return;
  // Taken when nobody had the capture and given back when nobody has it any more. Handing it from
  // one window to another leaves the ledger alone.
  if (!before) Machine::current().ledger.take(kCapture);
  if (!window) Machine::current().ledger.give(kCapture);
  SendMessageW(before, WM_CAPTURECHANGED, 0, reinterpret_cast<LPARAM>(window));
}

}  // namespace

HWND topLevelOf(HWND window) {
  // An owned window without WS_CHILD is its own top level. An unknown handle comes back unchanged.
  for (auto at = find(window); at && at->style & WS_CHILD; at = find(window)) window = at->parent;
  return window;
}

LRESULT DefWindowProcW(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
  // The shared pointer keeps the object alive while messages sent from here may destroy the
  // window.
  const auto window = find(handle);
  if (!window) return 0;
  switch (message) {
    case WM_SETTEXT:
      window->text = lParam ? reinterpret_cast<LPCWSTR>(lParam) : L"";
      InvalidateRect(handle, nullptr, TRUE);
      return TRUE;
    case WM_GETTEXTLENGTH:
      return static_cast<LRESULT>(window->text.size());
    case WM_GETTEXT:
      if (wParam == 0) return 0;
      return static_cast<LRESULT>(text::copyTo(reinterpret_cast<LPWSTR>(lParam), wParam, window->text));
    case WM_PAINT: {
      PAINTSTRUCT paint;
      BeginPaint(handle, &paint);
      EndPaint(handle, &paint);
      return 0;
    }
    case WM_SETFONT:
      window->font = reinterpret_cast<HFONT>(wParam);
      InvalidateRect(handle, nullptr, TRUE);
      return 0;
    case WM_GETFONT:
      return reinterpret_cast<LRESULT>(window->font);
    case WM_HELP:
      // Help climbs by the parent alone, so it also goes from a dialog to its owner.
      return window->parent ? SendMessageW(window->parent, message, wParam, lParam) : 0;
    case WM_CLOSE:
      DestroyWindow(handle);
      return 0;
    case WM_MOUSEACTIVATE:
      return window->style & WS_CHILD ? SendMessageW(window->parent, message, wParam, lParam) : MA_ACTIVATE;
    default:
      return 0;
  }
}

LRESULT CallWindowProcW(WNDPROC procedure, HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  return procedure(window, message, wParam, lParam);
}

namespace {

bool hasFocus(HWND window) { return GetFocus() == window || IsChild(window, GetFocus()); }

// A window that goes leaves the keyboard to its owner. One behind a dialog can't take it: then the front
// window that can.
void passFocusOn(HWND from, HWND owner) {
  // SetFocus refuses disabled windows without a report, so each step looks whether the focus is
  // still in the window that goes. The owner is tried first, then the other visible top-level
  // windows, and at last the focus is given up.
  SetFocus(owner);
  for (const HWND window : windows().topLevel())
    if (hasFocus(from) && window != from && IsWindowVisible(window)) SetFocus(window);
  if (hasFocus(from)) SetFocus(nullptr);
}

}  // namespace

BOOL DestroyWindow(HWND handle) {
  const auto window = find(handle);
  // The mark stops a second round when a handler destroys the window again while it is going.
  if (!window || std::exchange(window->isGoing, true)) return FALSE;
  if (hasFocus(handle)) passFocusOn(handle, window->parent);
  if (GetCapture() == handle) ReleaseCapture();
  // Focus and capture have left by now, and the children still exist while this message is
  // handled.
  SendMessageW(handle, WM_DESTROY, 0, 0);
  // The list is read anew each time, because handlers may change it. A child that can't be
  // destroyed, being gone or already going, is struck off here, or the loop wouldn't end.
  while (!window->children.empty()) {
    const HWND child = window->children.back();
    if (!DestroyWindow(child)) std::erase(window->children, child);
  }
  SendMessageW(handle, WM_NCDESTROY, 0, 0);
  Machine::current().timers.forget(handle);
  Machine::current().menus.forgetWindow(handle);
  // The handle is forgotten last, so that it is still valid in the handler of WM_NCDESTROY and
  // while timers and menus are cleared.
  windows().forget(handle);
  return TRUE;
}

BOOL IsWindow(HWND window) { return find(window) != nullptr; }

HWND GetParent(HWND window) {
  const auto found = find(window);
  return found ? found->parent : nullptr;
}

BOOL IsChild(HWND ancestor, HWND window) {
  // The walk ends at the first window without WS_CHILD, so owned windows aren't children of their
  // owner. A window isn't its own child either.
  for (auto at = find(window); at && at->style & WS_CHILD; at = find(at->parent))
    if (at->parent == ancestor) return TRUE;
  return FALSE;
}

HWND GetDlgItem(HWND window, int id) {
  const auto parent = find(window);
  if (!parent) return nullptr;
  for (const HWND child : parent->children)
    if (const auto found = find(child); found->id == id && found->style & WS_CHILD) return child;
  return nullptr;
}

int GetDlgCtrlID(HWND window) {
  const auto found = find(window);
  return found ? found->id : 0;
}

int GetWindowTextLengthW(HWND window) {
  return static_cast<int>(SendMessageW(window, WM_GETTEXTLENGTH, 0, 0));
}

int GetWindowTextW(HWND window, LPWSTR buffer, int size) {
  if (!buffer || size <= 0) return 0;
  // Leaves an empty text if the window's procedure doesn't fill the buffer.
  buffer[0] = L'\0';
  return static_cast<int>(
      SendMessageW(window, WM_GETTEXT, static_cast<WPARAM>(size), reinterpret_cast<LPARAM>(buffer)));
}

BOOL SetWindowTextW(HWND window, LPCWSTR text) {
  return SendMessageW(window, WM_SETTEXT, 0, reinterpret_cast<LPARAM>(text)) != 0;
}

BOOL BringWindowToTop(HWND handle) {
  const auto window = find(handle);
  const auto parent = window ? find(window->parent) : nullptr;
  if (!parent) return window != nullptr;
  std::erase(parent->children, handle);
  // The front of the list is the top. A window without a parent isn't moved, though the call
  // succeeds.
  parent->children.insert(parent->children.begin(), handle);
  return TRUE;
}

BOOL ShowWindow(HWND window, int show) {
  const auto found = find(window);
  if (show != SW_HIDE) invalidateAll(window);
  // The answer is about the window's own style; a hidden parent doesn't count here, as it does in
  // IsWindowVisible.
  const bool wasVisible = found && setStyle(*found, WS_VISIBLE, show != SW_HIDE);
  // Nobody types into what he doesn't see.
  const bool hidesFocus = show == SW_HIDE && (GetFocus() == window || IsChild(window, GetFocus()));
  if (found && hidesFocus && found->style & WS_CHILD) SetFocus(GetParent(window));
  return wasVisible;
}

BOOL IsWindowVisible(HWND window) { return wholeChain(window, WS_VISIBLE, true); }

BOOL EnableWindow(HWND window, BOOL enable) {
  const auto found = find(window);
  if (!found) return FALSE;
  const bool wasDisabled = setStyle(*found, WS_DISABLED, !enable);
  // A disabled window must not go on receiving the mouse, nor may its children.
  if (!enable && (GetCapture() == window || IsChild(window, GetCapture()))) ReleaseCapture();
  // Equal values mean a change: a window that was disabled and is now enabled gives true on both
  // sides. Calls that change nothing send no message.
  if (wasDisabled == (enable != FALSE)) InvalidateRect(window, nullptr, TRUE);
  if (wasDisabled == (enable != FALSE)) SendMessageW(window, WM_ENABLE, static_cast<WPARAM>(enable), 0);
  return wasDisabled;
}

BOOL IsWindowEnabled(HWND window) {
  const auto found = find(window);
  return found && !(found->style & WS_DISABLED);
}

BOOL GetClientRect(HWND window, RECT* rect) {
  const auto found = find(window);
  if (!found) return FALSE;
  *rect = {0, 0, found->place.right - found->place.left, found->place.bottom - found->place.top};
  return TRUE;
}

BOOL GetWindowRect(HWND window, RECT* rect) {
  // Windows have no frame here, so the client rectangle gives the size, with its right and bottom
  // as width and height.
  if (!GetClientRect(window, rect)) return FALSE;
  const POINT origin = originOnScreen(window);
  *rect = {origin.x, origin.y, origin.x + rect->right, origin.y + rect->bottom};
  return TRUE;
}

BOOL MoveWindow(HWND window, int x, int y, int width, int height, BOOL) {
  const auto found = find(window);
  if (!found) return FALSE;
  // The new place is stored first, so that handlers of WM_MOVE and WM_SIZE already find it. Each
  // message is sent only if its part has changed.
  const RECT before = std::exchange(found->place, RECT{x, y, x + width, y + height});
  if (before.left != x || before.top != y) SendMessageW(window, WM_MOVE, 0, MAKELPARAM(x, y));
  if (before.right - before.left != width || before.bottom - before.top != height)
    SendMessageW(window, WM_SIZE, 0, MAKELPARAM(width, height));
  return TRUE;
}

BOOL ClientToScreen(HWND window, POINT* point) {
  const POINT origin = originOnScreen(window);
  *point = {point->x + origin.x, point->y + origin.y};
  return IsWindow(window);
}

BOOL ScreenToClient(HWND window, POINT* point) {
  const POINT origin = originOnScreen(window);
  *point = {point->x - origin.x, point->y - origin.y};
  return IsWindow(window);
}

HWND SetFocus(HWND window) {
  // One disabled parent is enough to refuse. Null is let through and takes the focus from
  // everybody.
  if (window && !wholeChain(window, WS_DISABLED, false)) return nullptr;
  const HWND before = std::exchange(windows().focus, window);
  if (before == window) return before;
  if (before) Machine::current().pump.notify(before, WM_KILLFOCUS, reinterpret_cast<WPARAM>(window), 0);
  // The handler of WM_KILLFOCUS may have moved the focus elsewhere; then this window isn't told
  // that it has it.
  if (GetFocus() == window) SendMessageW(window, WM_SETFOCUS, reinterpret_cast<WPARAM>(before), 0);
  return before;
}

HWND GetFocus() { return windows().focus; }

HWND GetActiveWindow() { return topLevelOf(GetFocus() ? GetFocus() : windows().main); }

HWND SetCapture(HWND window) {
  const HWND before = GetCapture();
  // An unknown window leaves the capture where it is; null doesn't release it, which is left to
  // ReleaseCapture.
  if (IsWindow(window)) setCapture(window);
  return before;
}

HWND GetCapture() { return windows().capture; }

BOOL ReleaseCapture() {
  setCapture(nullptr);
  return TRUE;
}
