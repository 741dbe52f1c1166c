/*
 * Answers that no mouse message is done with, and gives up the mouse capture on request.
 */
#include "text/editor/mouse.h"

#include "text/editor/session.h"
#include "win/window.h"

void InplaceMouse::endMouseOperation() {
  // Only the drawing view's capture is released, not one that another window holds.
  if (GetCapture() == session_.drawingView) ReleaseCapture();
}

bool InplaceMouse::onLButtonDown(int, int, bool) { return false; }
bool InplaceMouse::onLButtonUp(int, int) { return false; }
bool InplaceMouse::onLButtonDblClk(int, int) { return false; }
bool InplaceMouse::onMouseMove(int, int) { return false; }
bool InplaceMouse::onRButtonDown(int, int) { return false; }
void InplaceMouse::setCursorShape() {}
