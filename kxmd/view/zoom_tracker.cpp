#include "view/zoom_tracker.h"

#include "access/cursors.h"
#include "access/host_view.h"

namespace {

double heightInView(const KxGsView& view, const KxGePoint3d& point) {
  return (view.projectionMatrix() * (view.viewingMatrix() * point)).y;
}

}  // namespace

int CVrZoomTracker::cursorId(const KxGePoint3d&) { return kZoomCursor; }

void CVrZoomTracker::beginDrag(KxGsView* graphicsView, const KxGePoint3d& point) {
  dragView_ = graphicsView;
  startFieldWidth_ = graphicsView->fieldWidth();
  startFieldHeight_ = graphicsView->fieldHeight();
  startY_ = heightInView(*graphicsView, point);
}

void CVrZoomTracker::track(const KxGePoint3d& point) {
  constexpr double kNoChange = 1e-6, kSameField = 1e-10;
  if (!dragView_) return;
  const double y = heightInView(*dragView_, point);
  double factor = 1 + 1.5 * std::abs(y - startY_);
  if (y > startY_) factor = 1 / factor;
  if (std::abs(factor - 1) <= kNoChange) {
    factor = 1;
    if (std::abs(dragView_->fieldHeight() / startFieldHeight_ - 1) <= kSameField) return;
  }
  dragView_->beginViewChange();
  dragView_->setView(dragView_->position(), dragView_->target(), dragView_->upVector(),
                     startFieldWidth_ * factor, startFieldHeight_ * factor,
                     dragView_->isPerspective() ? KxGsView::kPerspective : KxGsView::kParallel);
  dragView_->endViewChange(true);
  surfaceOf(view)->refresh(nullptr, true);
}

void CVrZoomTracker::endDrag() {
  dragView_ = nullptr;
  startY_ = 0;
  startFieldWidth_ = startFieldHeight_ = 1;
}
