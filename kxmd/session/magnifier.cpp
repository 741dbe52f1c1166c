/*
 * Switches a magnifier on the drawing surface on and off and makes it follow the cursor. Switching
 * on starts it at the cursor and installs a message hook, which then handles mouse moves and
 * changes of the active application. Switching off, by command or because the view is no longer
 * plane, also removes the hook.
 */
#include "session/magnifier.h"

#include "access/local_message.h"
#include "access/variables.h"
#include "kxcore/drawing_view.h"
#include "kxcore/main_frame.h"
#include "kxcore/main_window.h"
#include "kxcore/print.h"
#include "kxcore/system.h"
#include "win/keys.h"
#include "win/window.h"

namespace {

constexpr int kOff = 0, kHidden = 1, kFollowing = 2;  // states of the magnifier

// Keeps adding and removing in balance, so installing or withdrawing twice does no harm.
bool magnifierHookInstalled = false;

// Plane drawings only can be magnified.
bool isPlane(KxGsView* view) {
  // A null view and one of another class both fail the cast and count as not plane.
  const auto* extended = dynamic_cast<KxGsViewEx*>(view);
  return extended && extended->mode() <= 0;
}

void switchOff(IKstxDrawingSurface& surface) {
  surface.setMagnifierState(kOff);
  withdrawMagnifierHook();
}

void follow(IKstxDrawingSurface& surface, LPARAM position) {
  if (!surface.magnifierShown()) {
    surface.setMagnifierState(kHidden);
    return;
  }
  // Checked at each move, because the view can change while the magnifier is on.
  if (KxGsView* view = surface.gsView(); view && !isPlane(view)) {
    kxutPrintf(messageText(35110, L"\n'MAGNIFIER OFF"));
    switchOff(surface);
    return;
  }
  // The macros keep the sign, which matters for positions left of or above the window's origin.
  int x = GET_X_LPARAM(position), y = GET_Y_LPARAM(position);
  surface.toMagnifierPoint(x, y);
  surface.moveMagnifier(x, y);
}

bool magnifierMessageHook(MSG* message) {
  IKstxDrawingSurface* surface = kxedGetCurDrawingSurface();
  if (!surface) return false;
  // Going to another application hides the magnifier, coming back lets it follow again.
  if (message->message == WM_ACTIVATEAPP && message->hwnd == kdsw_kstxMainWnd() && surface->magnifierShown())
    surface->setMagnifierState(message->wParam ? kFollowing : kHidden);
  if (message->message == WM_MOUSEMOVE && message->hwnd == kdsw_kstxDocWnd())
    follow(*surface, message->lParam);
  return false;
}

void installHook() {
  if (magnifierHookInstalled) return;
  CVrSystem::instance()->vrMessageFilters()->add(magnifierMessageHook);
  magnifierHookInstalled = true;
}

void switchOn(IKstxDrawingSurface& surface, KxGsView* view) {
  constexpr int kModeA = 4, kModeB = 2;  // bits of MAGMODE
  // Both bits are tested separately: 6 sets both, and the fallback 4 sets only the first. The
  // other variables have fallbacks too, 128 for size, 30 for fade and 8 for factor.
  const int mode = integerVariable(L"MAGMODE").value_or(kModeA);
  POINT cursor;
  GetCursorPos(&cursor);
  // The cursor comes in screen coordinates and is needed relative to the drawing window.
  ScreenToClient(surface.windowHandle(), &cursor);
  surface.refreshView(0, 0);
  surface.startMagnifier(cursor.x, cursor.y, integerVariable(L"MAGSIZE").value_or(128), mode & kModeA,
                         mode & kModeB, integerVariable(L"MAGFADE").value_or(30));
  surface.setMagnifierView(cursor, integerVariable(L"MAGFACT").value_or(8), view);
  surface.refreshView(0, 0);
  kxutPrintf(messageText(35111, L" ON"));
  installHook();
}

}  // namespace

void withdrawMagnifierHook() {
  if (!magnifierHookInstalled) return;
  CVrSystem::instance()->vrMessageFilters()->remove(magnifierMessageHook);
  magnifierHookInstalled = false;
}

void cmdMagnifier() {
  IKstxDrawingSurface* surface = kxedGetCurDrawingSurface();
  if (!surface || surface->displayModeFlag()) return;
  KxGsView* view = surface->gsView();
  if (!view) return;
  // Switching off is possible in any view, but switching on needs a plane one.
  if (surface->magnifierShown()) {
    switchOff(*surface);
    surface->refreshView(0, 0);
    kxutPrintf(messageText(35112, L" OFF"));
  } else if (isPlane(view)) {
    switchOn(*surface, view);
  }
}
