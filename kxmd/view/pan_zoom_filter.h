#pragma once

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
  struct StartingView {
    KxGePoint3d position;
    KxGePoint3d target;
    KxGeVector3d up;
    double fieldWidth = 0;
    double fieldHeight = 0;
    bool isPerspective = false;

    bool isShownBy(const KxGsView& graphicsView) const;
  };

  int askMenu() const;
  bool choose(int item);
  void switchTracker(bool pans, std::unique_ptr<CGsCmdPointTracker> next);
  void zoomToInitialView();

  bool panMode_;
  StartingView initial_;
};
