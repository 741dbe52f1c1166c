/*
 * Answers the window messages that concern what the view shows: painting, resizing and the choice
 * of a cursor. Painting refreshes the surface and then draws the cursor or an open zoom window
 * over it; resizing fits the viewport and the field of view to the window. The cursor follows from
 * the state that the mouse handlers keep. Paint and size messages are answered with false, so they
 * go on after the work here.
 */
#include <cstdlib>
#include <optional>

#include "access/cursors.h"
#include "access/host_view.h"
#include "kxcore/coordinates.h"
#include "kxcore/documents.h"
#include "kxcore/zoom.h"
#include "kxdb/database.h"
#include "view/tracker_step.h"
#include "view/view_filter.h"
#include "view/view_notices.h"
#include "win/cursor.h"
#include "win/modules.h"

namespace {

// Has the host look for resources in this module for a while.
class OwnResources {
 public:
  OwnResources() { kxDocManagerPtr()->pushResourceInstance(GetModuleHandleW(L"kxmd")); }
  ~OwnResources() { kxDocManagerPtr()->popResourceInstance(); }
  OwnResources(const OwnResources&) = delete;
  OwnResources& operator=(const OwnResources&) = delete;
};

void showCursorOf(int id) { SetCursor(LoadCursorW(GetModuleHandleW(L"kxmd"), static_cast<WORD>(id))); }

}  // namespace

bool CGsCmdMsgFilter::onPaint(const MSG& message) {
  IKstxDrawingSurface* surface = surfaceOf(drawingViewOf(contextOfWindow(message.hwnd)));
  if (!surface) return false;
  surface->endCursorDraw();
  surface->refresh(nullptr, true);
  if (!view->hasActiveCursor()) {
    surface->drawCursor();
    return false;
  }
  const CursorDrawing drawing(*surface);
  notifyPainted(*view);
  drawZoomWindow();
  return false;
}

// The drawing keeps its scale, and whether it counts as modified.
bool CGsCmdMsgFilter::onSize(const MSG& message) {
  constexpr int kSmallest = 10;  // pixels; a window below that is on its way to be hidden
  CVrInputCenter* shown = drawingViewOf(contextOfWindow(message.hwnd));
  IKstxDrawingSurface* surface = surfaceOf(shown);
  KxGsView* graphicsView = gsViewOf(shown);
  KxDbDatabase* database = shown ? shown->viewDatabase() : nullptr;
  if (!graphicsView || !database) return false;

  KxGsPixelRect before;
  // The old size has to be read before setViewport replaces it, because the field grows by new
  // over old. From 800 to 1200 pixels, a field 40 units wide becomes 60, and a unit still takes 20
  // pixels.
  surface->getViewport(before);
  const int oldWidth = std::abs(before.upperRight.x - before.lowerLeft.x);
  const int oldHeight = std::abs(before.upperRight.y - before.lowerLeft.y);
  const int width = LOWORD(static_cast<WPARAM>(message.lParam));
  const int height = HIWORD(static_cast<WPARAM>(message.lParam));
  // Device y grows downwards, so the lower left corner has the full height as its y.
  surface->setViewport({{0, height}, {width, 0}});

  // The field is fitted only for model space under tilemode or for the layout's own view;
  // otherwise a null field is passed on. The size check also keeps the divisors below from being
  // 0.
  const bool isWhole = database->tilemode() || graphicsView == surface->layoutGsView();
  const bool isVisible =
      oldWidth > kSmallest && oldHeight > kSmallest && width > kSmallest && height > kSmallest;
  std::optional<KxGePoint2d> field;
  if (isWhole && isVisible)
    field = {graphicsView->fieldWidth() * width / oldWidth, graphicsView->fieldHeight() * height / oldHeight};
  const int modified = kxdbGetDbmod(database);
  vrPropagateActiveViewChanges(surface, database, false, 0, false, false, field ? &*field : nullptr);
  kxdbSetDbmod(database, modified);
  return false;
}

bool CGsCmdMsgFilter::onSetCursor(const MSG&) {
  const OwnResources resources;
  int id = 0;
  // A middle pan goes before a zoom window, and that before the tracker, which is asked about the
  // last cursor position seen. An id of 0 leaves the cursor to others.
  if (middlePanning)
    id = kPanCursor;
  else if (zoomWindowState != ZoomWindow::None)
    id = kZoomWindowCursor;
  else if (tracker)
    trackerStep([&] { id = tracker->cursorId(pixelToWorld(last)); });
  if (id == 0) return false;
  clearCursorShape();
  showCursorOf(id);
  return true;
}

void CGsCmdMsgFilter::drawZoomWindow() {
  IKstxDrawingSurface* surface = surfaceOf(view);
  // Before the first press there is no rectangle to show. The corners are kept in pixels and
  // converted at each drawing, so the rectangle keeps its place in the window even if the wheel
  // zooms meanwhile.
  if (!surface || zoomWindowState != ZoomWindow::SecondCorner) return;
  const auto corner = [&](const POINT& at) {
    return vrtfPixel2Wcs(at.x, at.y, nullptr, view->viewDocument());
  };
  const KxGePoint3d opposite = corner(windowCorner2);
  surface->setCursorShape(kRectangleCursor, corner(windowCorner1), opposite, opposite, 0, 0);
}

void CGsCmdMsgFilter::clearCursorShape() {
  if (IKstxDrawingSurface* surface = surfaceOf(view)) surface->setCursorShape(kPlainCursor, {}, {}, {}, 0, 0);
}
