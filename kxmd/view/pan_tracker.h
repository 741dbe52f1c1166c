#pragma once

#include "view/point_tracker.h"

// Keeps the point that was pressed under the cursor.
class CVrPanTracker : public CGsCmdPointTracker {
 public:
  using CGsCmdPointTracker::CGsCmdPointTracker;

  int onStart(KxGsView*) override { return 0; }
  void onEnd() override {}
  void track(const KxGePoint3d& point) override;
  void endDrag() override;
  void beginDrag(KxGsView* graphicsView, const KxGePoint3d& point) override;
  void anchorAt(const KxGePoint3d& point) override;
  int cursorId(const KxGePoint3d& point) override;
  bool isAnchored() const override { return anchored_; }

 private:
  KxGsView* dragView_ = nullptr;  // only during a drag
  KxGeVector3d anchorOffset_;     // from the target to the point
  KxGePoint3d anchorTarget_;
  POINT anchorPixel_;
  bool anchored_ = false;
};

// The point's place in the view's window. Throws KxError when it lies beyond the range of pixels.
POINT worldToPixel(const KxGsView& graphicsView, const KxGePoint3d& point);
