#include "view/pan_zoom_filter.h"

#include "access/host_view.h"
#include "access/local_message.h"
#include "kxcore/frame_services.h"
#include "kxcore/menu_macro.h"
#include "kxcore/system.h"
#include "view/pan_tracker.h"
#include "view/zoom_tracker.h"
#include "win/keys.h"

namespace {

enum Item { kExit = 5036, kPan, kZoom, kOrbit, kZoomWindow, kStartingView, kZoomExtents };

constexpr struct {
  int item;  // 0 for a line between two groups
  std::uint32_t textId;
  const wchar_t* text;
} kMenu[] = {
    {kExit, 33801, L"退出"},
    {0, 0, nullptr},
    {kPan, 33802, L"平移"},
    {kZoom, 33803, L"缩放"},
    {kOrbit, 33804, L"三维动态观察"},
    {0, 0, nullptr},
    {kZoomWindow, 33805, L"窗口缩放"},
    {kStartingView, 33806, L"缩放为原窗口"},
    {kZoomExtents, 33807, L"范围缩放"},
};

}  // namespace

CGsPanZoomMsgFilter::CGsPanZoomMsgFilter(CVrInputCenter* drawingView,
                                         std::unique_ptr<CGsCmdPointTracker> pointTracker, bool pans)
    : CGsCmdMsgFilter(drawingView, std::move(pointTracker)), panMode_(pans) {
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
  const HMENU menu = CreatePopupMenu();
  if (!menu) return 0;
  for (const auto& row : kMenu) {
    const bool isChecked = row.item == (panMode_ ? kPan : kZoom);
    if (row.item == kOrbit && transparent) continue;
    if (row.item)
      AppendMenuW(menu, isChecked ? MF_CHECKED : MF_STRING, static_cast<UINT>(row.item),
                  messageText(row.textId, row.text));
    else
      AppendMenuW(menu, MF_SEPARATOR, 0, nullptr);
  }
  POINT cursor;
  GetCursorPos(&cursor);
  const int item = CVrSystem::instance()->vrFrameServices()->trackPopupMenu(menu, cursor.x, cursor.y, 0, 0);
  DestroyMenu(menu);
  return item;
}

bool CGsPanZoomMsgFilter::choose(int item) {
  if (ended) return false;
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
  tracker = std::move(next);
  IKstxDrawingSurface* surface = surfaceOf(view);
  if (!surface) return;
  surface->setPanMode(panMode_);
  if (!panMode_) surface->setPanAnchor(kNoPanAnchor);
}

void CGsPanZoomMsgFilter::zoomToInitialView() {
  KxGsView* graphicsView = gsViewOf(view);
  if (!graphicsView || initial_.isOf(*graphicsView)) return;
  initial_.applyTo(*graphicsView);
  graphicsView->update();
  surfaceOf(view)->refresh(nullptr, true);
  viewChanged = true;
}
