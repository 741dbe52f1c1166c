/*
 * Copies the camera of a view, puts it back on a view and tells whether a view still has it.
 */
#include "view/camera.h"

ViewCamera::ViewCamera(const KxGsView& view)
    : position(view.position()),
      target(view.target()),
      up(view.upVector()),
      fieldWidth(view.fieldWidth()),
      fieldHeight(view.fieldHeight()),
      projection(projectionOf(view)) {}

void ViewCamera::applyTo(KxGsView& view) const {
  view.setView(position, target, up, fieldWidth, fieldHeight, projection);
}

bool ViewCamera::isOf(const KxGsView& view) const {
  // An absolute difference, not one relative to the size of the field; the points and the up
  // vector are compared with the library's own tolerance.
  constexpr double kSameField = 1e-10;
  return view.position().isEqualTo(position) && view.target().isEqualTo(target) &&
         (view.upVector() - up).isZeroLength() && std::abs(view.fieldWidth() - fieldWidth) <= kSameField &&
         std::abs(view.fieldHeight() - fieldHeight) <= kSameField && projectionOf(view) == projection;
}

KxGsView::Projection projectionOf(const KxGsView& view) {
  return view.isPerspective() ? KxGsView::kPerspective : KxGsView::kParallel;
}
