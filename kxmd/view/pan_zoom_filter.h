#pragma once

#include "view/camera.h"
#include "view/view_filter.h"

// Pans or zooms with the left button, whichever its shortcut menu says.
class CGsPanZoomMsgFilter : public CGsCmdMsgFilter {
 public:
  CGsPanZoomMsgFilter(CVrInputCenter* drawingView, std::unique_ptr<CGsCmdPointTracker> pointTracker,
                      bool pans);

  bool onStart() override;
  bool onEnd() override;
  bool onRButtonDown(const MSG& message) override;

 private:
  int askMenu() const;
  bool choose(int item);
  void switchTracker(bool pans, std::unique_ptr<CGsCmdPointTracker> next);
  void zoomToInitialView();

  bool panMode_;
  ViewCamera initial_;
};
