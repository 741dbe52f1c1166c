#include "text/editor/followed_view.h"

#include "text/model/tolerance.h"
#include "view/host_view.h"
#include "view/round.h"

namespace {

KxGsView* shownView() { return gsViewOf(currentDrawingView()); }

void panView(const POINT& offset) {
  if (IKstxDrawingSurface* surface = surfaceOf(currentDrawingView())) surface->panByPixels(offset, 0);
}

}  // namespace

FollowedView::FollowedView() {
  const KxGsView* view = shownView();
  if (!view) return;
  start_ = last_ = view->target();
  size_ = {view->fieldWidth(), view->fieldHeight()};
  isOurs_ = true;
}

FollowedView::~FollowedView() {
  if (!isAsLeft() || last_.isEqualTo(start_)) return;
  const KxGeMatrix3d toPixels = shownView()->worldToDeviceMatrix();
  const KxGePoint3d from = toPixels * start_, to = toPixels * last_;
  panView({static_cast<LONG>(std::lround(to.x - from.x)), static_cast<LONG>(std::lround(to.y - from.y))});
}

void FollowedView::pan(int dx, int dy) {
  isOurs_ = isAsLeft();
  panView({dx, dy});
  if (isOurs_) last_ = shownView()->target();
}

bool FollowedView::isAsLeft() const {
  const KxGsView* view = isOurs_ ? shownView() : nullptr;
  return view && view->target().isEqualTo(last_) && isSame(view->fieldWidth(), size_.x) &&
         isSame(view->fieldHeight(), size_.y);
}
