#pragma once

#include "kxcore/drawing_view.h"
#include "kxcore/point_tracker.h"

// What a drag of the mouse does to a drawing view. A continuous tracker goes on by itself after the release.
class CGsCmdPointTracker : public KxEdPointTracker {
 public:
  explicit CGsCmdPointTracker(CVrInputCenter* drawingView) : view(drawingView) {}

  virtual int onStart(KxGsView* graphicsView) = 0;
  virtual void onEnd() = 0;

  virtual void track(const KxGePoint3d& point) = 0;
  virtual void endDrag() = 0;
  virtual void beginDrag(KxGsView* graphicsView, const KxGePoint3d& point) = 0;

  // The wheel has changed the view during the drag.
  virtual void anchorAt(const KxGePoint3d& /*point*/) {}
  // 0 for the view's own cursor.
  virtual int cursorId(const KxGePoint3d& /*point*/) { return 0; }

  virtual bool isContinuous() const { return false; }
  virtual void onTick() {}
  virtual void onRelease(const KxGePoint3d& /*point*/) {}
  virtual void setFlag(bool byKey) { endedByKey = byKey; }
  virtual void resumeSpin() {}

  virtual bool isAnchored() const { return false; }

  unsigned timerPeriod = 40;  // milliseconds between two ticks
  bool endedByKey = false;
  CVrInputCenter* const view;
};
