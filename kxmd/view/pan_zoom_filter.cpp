/*
 * Handles a realtime pan or zoom and its shortcut menu. The tracker decides what a drag does, and
 * switchTracker replaces it when the user picks the other mode, keeping panMode_ and the surface's
 * pan mode in step. The menu's items go from askMenu to choose, which ends the filter, switches,
 * or changes the view.
 */
#include "view/pan_zoom_filter.h"

#include "access/host_view.h"
#include "kxcore/menu_macro.h"
#include "view/pan_tracker.h"
#include "view/view_menu.h"
#include "view/zoom_tracker.h"

namespace {

// The items count on from 5036, so 0 is free: askMenu answers it when no menu can be made, and
// choose then does nothing.
enum Item { kExit = 5036, kPan, kZoom, kOrbit, kZoomWindow, kStartingView, kZoomExtents };

struct MenuState {
  Item current;
  bool isTransparent;
};
using Row = MenuRow<MenuState>;

UINT current(const MenuState& state, unsigned command) { return checkedIf(command == state.current); }

constexpr Row kMenu[] = {
    {33801, L"退出", kExit},
    Row::separator(),
    {33802, L"平移", kPan, current},
    {33803, L"缩放", kZoom, current},
    {33804, L"三维动态观察", kOrbit, nullptr, [](const MenuState& state) { return !state.isTransparent; }},
    Row::separator(),
    {33805, L"窗口缩放", kZoomWindow},
    {33806, L"缩放为原窗口", kStartingView},
    {33807, L"范围缩放", kZoomExtents},
};

}  // namespace

CGsPanZoomMsgFilter::CGsPanZoomMsgFilter(CVrInputCenter* drawingView,
                                         std::unique_ptr<CGsCmdPointTracker> pointTracker, bool pans)
    : CGsCmdMsgFilter(drawingView, std::move(pointTracker)), panMode_(pans) {
  // Taken once, before the first drag, so the menu can bring back the view as it was at the start,
  // whatever was done since.
  if (const KxGsView* shown = gsViewOf(view)) initial_ = ViewCamera(*shown);
}

bool CGsPanZoomMsgFilter::onStart() {
  if (IKstxDrawingSurface* surface = surfaceOf(view); surface && panMode_) surface->setPanMode(true);
  return CGsCmdMsgFilter::onStart();
}

bool CGsPanZoomMsgFilter::onEnd() {
  const bool answer = CGsCmdMsgFilter::onEnd();
  if (IKstxDrawingSurface* surface = surfaceOf(view)) {
    surface->setPanMode(false);
    surface->setPanAnchor(kNoPanAnchor);
  }
  return answer;
}

bool CGsPanZoomMsgFilter::onRButtonDown(const MSG&) { return choose(askMenu()); }

int CGsPanZoomMsgFilter::askMenu() const {
  CMenu menu;
  if (!menu.CreatePopupMenu()) return 0;
  fill(menu, kMenu, MenuState{panMode_ ? kPan : kZoom, transparent});
  return chooseAtCursor(menu);
}

bool CGsPanZoomMsgFilter::choose(int item) {
  // Once the filter has ended no item is carried out, and kExit alone answers false.
  if (ended) return item != kExit;
  switch (item) {
    case kExit:
      onEnd();
      break;
    case kPan:
      if (!panMode_) switchTracker(true, std::make_unique<CVrPanTracker>(view));
      break;
    case kZoom:
      if (panMode_) switchTracker(false, std::make_unique<CVrZoomTracker>(view));
      break;
    case kOrbit:
      // The two ^C cancel the running command before 3DORBIT starts. The menu shows this item only
      // when the filter isn't transparent.
      kxedMenuMacro(L"^C^C_3DORBIT", false, true);
      break;
    case kZoomWindow:
      zoomWindowState = ZoomWindow::FirstCorner;
      break;
    case kStartingView:
      zoomToInitialView();
      break;
    case kZoomExtents:
      zoomExtents();
      break;
  }
  return true;
}

void CGsPanZoomMsgFilter::switchTracker(bool pans, std::unique_ptr<CGsCmdPointTracker> next) {
  panMode_ = pans;
  // The assignment destroys the old tracker, along with any drag state it held.
  tracker = std::move(next);
  IKstxDrawingSurface* surface = surfaceOf(view);
  if (!surface) return;
  surface->setPanMode(panMode_);
  if (!panMode_) surface->setPanAnchor(kNoPanAnchor);
}

void CGsPanZoomMsgFilter::zoomToInitialView() {
  KxGsView* graphicsView = gsViewOf(view);
  // A view that already stands as it did at the start is left alone, and viewChanged isn't set for
  // it.
  if (!graphicsView || initial_.isOf(*graphicsView)) return;
  initial_.applyTo(*graphicsView);
  graphicsView->update();
  surfaceOf(view)->refresh(nullptr, true);
  viewChanged = true;
}
