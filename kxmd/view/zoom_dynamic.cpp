#include "kxcore/zoom.h"
#include "view/zoom.h"

// Shows the whole drawing with a box of the view's proportions in its middle.
CVrCmdZoom::State CVrCmdZoom::showBox() {
  KxGsView* graphicsView = gsView();
  beforeBox_ = ViewCamera(*graphicsView);
  viewBox_ = std::make_unique<CVrZoomDynEntity>();
  kxedGetAllExtents(viewBox_->allMin, viewBox_->allMax);
  kxedGetCurExtents(graphicsView, viewBox_->viewMin, viewBox_->viewMax);
  kxedZoomAll(graphicsView);
  kxedZoomScale(graphicsView, 0.95, 1, &view_);
  surface().resetSurface(0, 0);
  viewBox_->ratio = graphicsView->fieldHeight() / graphicsView->fieldWidth();
  viewBox_->width = 0.48 * graphicsView->fieldWidth();
  viewBox_->centreOn(graphicsView->position());
  view_.setViewSwitch2(true);
  view_.setViewSwitch5(true);
  view_.setViewSwitch1(true);
  view_.setViewSwitch6(false);
  return State::MoveBox;
}

CVrCmdZoom::State CVrCmdZoom::dragBox() {
  setDispPrompt(L"\n");
  switch (drag()) {
    case kNormal:
      return state_ == State::MoveBox ? State::SizeBox : State::MoveBox;
    case kNull:
      kxedZoomDynamic(gsView(), viewBox_->corner, viewBox_->width, viewBox_->height());
      return State::Done;
    default:
      beforeBox_.applyTo(*gsView());
      surface().resetSurface(0, 0);
      return State::Cancelled;
  }
}

KxEdJig::DragStatus CVrCmdZoom::sampler() {
  KxGePoint3d point;
  setUserInputControls(130);
  const DragStatus status = acquirePoint(point);
  if (status != kNormal) return status;
  if (state_ == State::MoveBox)
    viewBox_->centreOn(point);
  else
    viewBox_->widenTo(point);
  return kNormal;
}
