#include "text/editor/mouse.h"

#include "text/editor/session.h"
#include "win/window.h"

void InplaceMouse::endMouseOperation() {
  if (GetCapture() == session_.drawingView) ReleaseCapture();
}
