#pragma once

#include "view/point_tracker.h"

// Zooms in while the cursor is above the point that was pressed, and out below it.
class CVrZoomTracker : public CGsCmdPointTracker {
 public:
  using CGsCmdPointTracker::CGsCmdPointTracker;

  int onStart(KxGsView*) override { return 1; }
  void onEnd() override {}
  void track(const KxGePoint3d& point) override;
  void endDrag() override;
  void beginDrag(KxGsView* graphicsView, const KxGePoint3d& point) override;
  int cursorId(const KxGePoint3d& point) override;

 private:
  KxGsView* dragView_ = nullptr;  // only during a drag
  double startY_ = 0;             // from -1 at the lower edge of the view to 1 at the upper
  double startFieldWidth_ = 1;
  double startFieldHeight_ = 1;
};
