#pragma once

#include "kxcore/drawing_view.h"

// Tells the host's editor that the view has changed.
void notifyViewChanged();

// The input notices that a view gets from a filter.
void notifyCursorMoved(CVrInputCenter& view, const KxGePoint3d& point);
void notifyPainted(CVrInputCenter& view);

// Whatever the surface draws at the cursor, it draws between the two ends of this.
class CursorDrawing {
 public:
  explicit CursorDrawing(IKstxDrawingSurface& surface) : surface_(surface) { surface_.beginCursorDraw(); }
  ~CursorDrawing() { surface_.endCursorDraw(); }
  CursorDrawing(const CursorDrawing&) = delete;
  CursorDrawing& operator=(const CursorDrawing&) = delete;

 private:
  IKstxDrawingSurface& surface_;
};
