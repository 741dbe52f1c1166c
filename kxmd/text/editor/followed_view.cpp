/*
 * Moves the drawing view by pixels and takes the whole way back at the end. The target and field
 * size after the last pan tell whether the view is still as the editor left it; if not, it stays
 * where it is.
 */
#include "text/editor/followed_view.h"

#include "access/host_view.h"
#include "text/model/tolerance.h"

// The surface takes the way of the view over the drawing.
void moveShownDrawing(int dx, int dy) {
  if (IKstxDrawingSurface* surface = surfaceOf(currentDrawingView())) surface->panByPixels({-dx, -dy}, 0);
}

FollowedView::FollowedView() {
  const KxGsView* view = currentGraphicsView();
  if (!view) return;
  start_ = last_ = view->target();
  size_ = {view->fieldWidth(), view->fieldHeight()};
  isOurs_ = true;
}

FollowedView::~FollowedView() {
  if (!isAsLeft() || last_.isEqualTo(start_)) return;
  // After a pan by -30 the first target lies 30 pixels to the left of the present one, so the
  // drawing goes back by +30.
  const KxGeMatrix3d toPixels = currentGraphicsView()->worldToDeviceMatrix();
  const KxGePoint3d from = toPixels * start_, to = toPixels * last_;
  moveShownDrawing(static_cast<int>(std::lround(to.x - from.x)),
                   static_cast<int>(std::lround(to.y - from.y)));
}

void FollowedView::pan(int dx, int dy) {
  // This is asked before the move, which changes the target itself. Once false it stays false,
  // since isAsLeft() needs isOurs_.
  isOurs_ = isAsLeft();
  moveShownDrawing(dx, dy);
  if (isOurs_) last_ = currentGraphicsView()->target();
}

bool FollowedView::isAsLeft() const {
  const KxGsView* view = isOurs_ ? currentGraphicsView() : nullptr;
  return view && view->target().isEqualTo(last_) && isSame(view->fieldWidth(), size_.x) &&
         isSame(view->fieldHeight(), size_.y);
}
