/*
 * Pans by moving the camera so that the grabbed point follows the cursor. anchorAt notes the
 * point's offset from the target, and track moves the camera by the difference between that offset
 * and the new one, then makes the new state the base of the next move.
 */
#include "view/pan_tracker.h"

#include <cstdlib>

#include "access/cursors.h"
#include "access/host_view.h"
#include "access/round.h"
#include "win/keys.h"

POINT worldToPixel(const KxGsView& graphicsView, const KxGePoint3d& point) {
  const KxGePoint3d device = graphicsView.worldToDeviceMatrix() * point;
  return {roundToInt(device.x), roundToInt(device.y)};
}

int CVrPanTracker::cursorId(const KxGePoint3d&) { return kPanCursor; }

void CVrPanTracker::beginDrag(KxGsView* graphicsView, const KxGePoint3d& point) {
  dragView_ = graphicsView;
  anchorAt(point);
}

// Reads dragView_, so beginDrag sets that first.
void CVrPanTracker::anchorAt(const KxGePoint3d& point) {
  anchored_ = true;
  anchorTarget_ = dragView_->target();
  anchorOffset_ = point - anchorTarget_;
  anchorPixel_ = worldToPixel(*dragView_, point);
  surfaceOf(view)->setPanAnchor(anchorPixel_);
}

void CVrPanTracker::track(const KxGePoint3d& point) {
  if (!dragView_) return;
  POINT pixel = worldToPixel(*dragView_, point);
  if (GetAsyncKeyState(VK_SHIFT) < 0) {
    const auto away = [](LONG a, LONG b) { return std::abs(static_cast<long long>(a) - b); };
    // With Shift only the larger distance from the anchor counts: 30 across and 8 down pans 30
    // across. A tie goes to the horizontal.
    const bool isHorizontal = away(pixel.x, anchorPixel_.x) >= away(pixel.y, anchorPixel_.y);
    (isHorizontal ? pixel.y : pixel.x) = isHorizontal ? anchorPixel_.y : anchorPixel_.x;
  }
  const KxGePoint3d at{static_cast<double>(pixel.x), static_cast<double>(pixel.y), 0};
  const KxGeVector3d offset = dragView_->worldToDeviceMatrix().inverse() * at - anchorTarget_;
  const KxGeVector3d by = dragView_->viewingMatrix() * (anchorOffset_ - offset);
  dragView_->dolly(by.x, by.y, by.z);

  IKstxDrawingSurface* surface = surfaceOf(view);
  surface->setPanPoint(pixel);
  // The camera's move shifts the target and the world point under the pixel alike, so the offset
  // still holds, but the target must be read again.
  anchorOffset_ = offset;
  anchorTarget_ = dragView_->target();
  if (!surface->displayModeFlag()) surface->refresh(nullptr, true);
}

void CVrPanTracker::endDrag() {
  dragView_ = nullptr;
  surfaceOf(view)->setPanAnchor(kNoPanAnchor);
  anchored_ = false;
}
