/*
 * Captures the mouse for an orbit that begins with the first move while the middle button is down,
 * and ends it when Shift or that button is released.
 */
#include "view/orbit_transparent_filter.h"

#include "access/host_view.h"
#include "win/keys.h"
#include "win/window.h"

bool CGs3dorbitTransparentMsgFilter::onStart() {
  SetCapture(view->viewWindow());
  onSetCursor({});
  return CGs3dorbitMsgFilter::onStart();
}

bool CGs3dorbitTransparentMsgFilter::onEnd() {
  ReleaseCapture();
  return CGs3dorbitMsgFilter::onEnd();
}

bool CGs3dorbitTransparentMsgFilter::onKeyUp(const MSG& message) {
  if (message.wParam != VK_SHIFT) return false;
  onEnd();
  return true;
}

bool CGs3dorbitTransparentMsgFilter::onMouseMove(const MSG& message) {
  // The button's state comes with each move, so the orbit ends here even if no button-up message
  // arrived.
  if (!(message.wParam & MK_MBUTTON)) {
    onEnd();
    return false;
  }
  if (!dragging) {
    dragging = true;
    tracker->beginDrag(gsViewOf(view),
                       pixelToWorld({GET_X_LPARAM(message.lParam), GET_Y_LPARAM(message.lParam)}));
  }
  return CGsCmdMsgFilter::onMouseMove(message);
}

bool CGs3dorbitTransparentMsgFilter::onMButtonUp(const MSG&) {
  onEnd();
  return true;
}
