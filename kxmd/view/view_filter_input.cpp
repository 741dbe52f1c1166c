/*
 * Turns mouse messages into drags, pans and zooms. A left press sets the first corner of a zoom
 * window or begins a drag of the tracker; moves feed the drag, and the release ends it or hands it
 * over to the animation timer. The middle button pans under a flag of its own, and the wheel zooms
 * at the cursor, even during a pan. Drags and pans hold the mouse capture until they end, and
 * viewChanged tells onEnd that there is something to propagate.
 */
#include <cstdlib>
#include <utility>

#include "access/host_access.h"
#include "access/host_view.h"
#include "access/variables.h"
#include "kxcore/coordinates.h"
#include "kxcore/zoom.h"
#include "view/tracker_step.h"
#include "view/view_filter.h"
#include "view/view_notices.h"
#include "win/cursor.h"
#include "win/keys.h"
#include "win/time.h"
#include "win/window.h"

namespace {

// The coordinates are signed: with the mouse captured, a point left of the window has a negative
// x, and 0xFFFF must read as -1, not 65535.
POINT pointOf(const MSG& message) { return {GET_X_LPARAM(message.lParam), GET_Y_LPARAM(message.lParam)}; }
bool isSame(const POINT& a, const POINT& b) { return a.x == b.x && a.y == b.y; }

// Whether the view may have the focus and the mouse's news.
bool takeFocus(HWND window) {
  constexpr UINT kKeepsFocus = 0x7101;
  if (GetFocus() == window) return true;
  const HWND active = GetActiveWindow();
  // The active window can keep the focus by answering anything but 0. If this thread has no active
  // window, the focus isn't taken either.
  if (!active || SendMessageW(active, kKeepsFocus, 0, 0) != 0) return false;
  SetFocus(window);
  return true;
}

}  // namespace

bool CGsCmdMsgFilter::onMouseMove(const MSG& message) {
  IKstxDrawingSurface* surface = surfaceOf(view);
  const POINT at = pointOf(message);
  // Stored before any return, since the next pan step and onSetCursor both work from it.
  const POINT before = std::exchange(last, at);
  if (!surface) return false;
  // The release of the middle button may have gone elsewhere; the button state in the message
  // shows it, and the pan ends here.
  if (middlePanning && !(message.wParam & MK_MBUTTON)) endMiddlePan();
  if (dragging && tracker) {
    viewChanged = true;
    surface->setInteractive(true);
    trackerStep([&] { tracker->track(pixelToWorld(at)); });
    surface->setInteractive(false);
    return false;
  }
  if (middlePanning && !isSame(at, before)) {
    viewChanged = true;
    // The shift is the old position minus the new one: a move from x 100 to 110 passes -10. If the
    // surface doesn't pan, the move is treated as a plain cursor move.
    if (surface->panByPixels({before.x - at.x, before.y - at.y}, 0)) {
      surface->setInteractive(true);
      surface->setPanPoint(at);
      surface->refresh(nullptr, true);
      surface->setInteractive(false);
      return false;
    }
  }
  if (!takeFocus(view->viewWindow())) return false;
  // A hover or leave notice uses the request up, so each plain move asks again; 50 is the hover
  // time in milliseconds.
  TRACKMOUSEEVENT tracking{sizeof(TRACKMOUSEEVENT), TME_HOVER | TME_LEAVE, message.hwnd, 50};
  TrackMouseEvent(&tracking);
  showCursor(at);
  return false;
}

// Needs a surface, which onMouseMove has checked. While the second corner is awaited it follows
// the cursor, and the rectangle is drawn inside the same cursor drawing.
void CGsCmdMsgFilter::showCursor(const POINT& at) {
  const KxGePoint3d point = vrtfPixel2Wcs(at.x, at.y, nullptr, view->viewDocument());
  const CursorDrawing drawing(*surfaceOf(view));
  view->setCursorPoint(point);
  notifyCursorMoved(*view, point);
  if (zoomWindowState == ZoomWindow::SecondCorner) windowCorner2 = at;
  drawZoomWindow();
}

bool CGsCmdMsgFilter::onLButtonDown(const MSG& message) {
  if (ended) return true;
  // A press halts a running animation, so that a new drag starts from a view at rest.
  stopAnimationTimer();
  const POINT at = pointOf(message);
  IKstxDrawingSurface* surface = surfaceOf(view);
  if (surface && contextOfWindow(message.hwnd)) {
    if (zoomWindowState == ZoomWindow::FirstCorner) {
      zoomWindowState = ZoomWindow::SecondCorner;
      windowCorner1 = windowCorner2 = at;
      drawZoomWindow();
      return true;
    }
    KxGsView* graphicsView = surface->gsView();
    if (zoomWindowState == ZoomWindow::None && !dragging && tracker && graphicsView) {
      dragging = true;
      SetCapture(view->viewWindow());
      trackerStep([&] { tracker->beginDrag(graphicsView, pixelToWorld(at)); });
      pressTicks = GetTickCount();
      pressPoint = at;
    }
  }
  onSetCursor(message);
  return true;
}

bool CGsCmdMsgFilter::onLButtonUp(const MSG& message) {
  if (!documentViewContext()) return true;
  const POINT at = pointOf(message);
  if (zoomWindowState == ZoomWindow::SecondCorner) {
    windowCorner2 = at;
    // A window that is too small is dropped, and the next press sets a first corner again.
    zoomWindowState = applyZoomWindow() ? ZoomWindow::None : ZoomWindow::FirstCorner;
    if (zoomWindowState == ZoomWindow::None) return true;
  }
  if (!dragging || !tracker) return true;
  dragging = false;
  ReleaseCapture();
  viewChanged = true;
  // A release on the very pixel of the press counts as a click and starts no animation. After a
  // real drag a continuous tracker moves on by the timer, and its endDrag waits until that stops.
  if (!isSame(at, pressPoint) && !timerId && tracker->isContinuous()) {
    trackerStep([&] { tracker->onRelease(pixelToWorld(at)); });
    timerId = startAnimationTimer();
    return true;
  }
  trackerStep([&] { tracker->track(pixelToWorld(at)); });
  trackerStep([&] { tracker->endDrag(); });
  return true;
}

bool CGsCmdMsgFilter::applyZoomWindow() {
  constexpr int kSmallest = 40;  // pixels in either direction
  KxGsView* graphicsView = gsViewOf(view);
  // One long side is enough: 50 by 5 pixels makes a window, 39 by 39 doesn't.
  const bool isLarge = std::abs(windowCorner1.x - windowCorner2.x) >= kSmallest ||
                       std::abs(windowCorner1.y - windowCorner2.y) >= kSmallest;
  if (!graphicsView || !isLarge) return false;
  const auto corner = [&](const POINT& at) {
    return vrtfPixel2Ucs(at.x, at.y, graphicsView, view->viewDocument());
  };
  kxedZoomWindow(corner(windowCorner1), corner(windowCorner2), graphicsView);
  surfaceOf(view)->refresh(nullptr, true);
  viewChanged = true;
  return true;
}

bool CGsCmdMsgFilter::onMouseWheel(const MSG& message) {
  IKstxDrawingSurface* surface = surfaceOf(view);
  if (!surface || !documentViewContext()) return false;
  const bool isReversed = integerVariable(L"ZOOMWHEEL") == 1;
  // The wheel's turn is a signed word: 0xFF88 is -120. Only its sign counts, and since 1.5 and 2/3
  // are reciprocal, a step in and a step out cancel each other.
  const int delta = static_cast<std::int16_t>(HIWORD(message.wParam)) * (isReversed ? -1 : 1);
  POINT at = pointOf(message);
  // Unlike the other mouse messages, the wheel's brings screen coordinates.
  ScreenToClient(message.hwnd, &at);
  if (surface->zoomAtPixel(at, delta >= 0 ? 1.5 : 2.0 / 3, 0)) {
    // The zoom has changed the view in which the old anchor was taken, so a pan or an anchored
    // tracker gets a new one at the cursor.
    if (middlePanning)
      surface->setPanAnchor(at);
    else if (tracker && tracker->isAnchored())
      trackerStep([&] { tracker->anchorAt(pixelToWorld(at)); });
    surface->refresh(nullptr, true);
  }
  viewChanged = true;
  return false;
}

bool CGsCmdMsgFilter::onMButtonDown(const MSG& message) {
  if (ended) return false;
  stopAnimationTimer();
  IKstxDrawingSurface* surface = surfaceOf(view);
  if (!surface || !contextOfWindow(message.hwnd)) return false;
  last = pointOf(message);
  if (!middlePanning) {
    SetCapture(view->viewWindow());
    middlePanning = true;
    surface->setPanMode(true);
    surface->setPanAnchor(last);
  }
  onSetCursor(message);
  return false;
}

bool CGsCmdMsgFilter::onMButtonUp(const MSG& message) {
  if (!documentViewContext()) return false;
  if (middlePanning) {
    endMiddlePan();
    finishDisplay();
  }
  onSetCursor(message);
  return false;
}

void CGsCmdMsgFilter::endMiddlePan() {
  // Capture and flag are given up before the surface is looked for, so the pan ends even without
  // one.
  ReleaseCapture();
  middlePanning = false;
  IKstxDrawingSurface* surface = surfaceOf(view);
  if (!surface) return;
  surface->setPanMode(false);
  surface->setPanAnchor(kNoPanAnchor);
}
