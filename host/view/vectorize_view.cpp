/*
 * Works out how a layout viewport carries model space onto the paper, and whether it can.
 */
#include "kxgs/vectorize_view.h"

#include "host/kxdb/viewports_at.h"
#include "host/view/kept_view.h"
#include "kxdb/viewport.h"

KxGsBaseVectorizeView::KxGsBaseVectorizeView(const KxDbViewport& viewport)
    : clipLoops_(clipLoopsOf(viewport)) {
  const double scale = viewport.height() / viewport.viewHeight();
  // A view height of 0 gives infinity or NaN; getModelToPaper then leaves the caller's matrix
  // alone.
  isValid_ = std::isfinite(scale) && scale > 0;
  if (!isValid_) return;
  GsView view;
  showKept(viewport, view);
  // Read from the right: into eye coordinates, scaled, moved to the centre.
  modelToPaper_ = KxGeMatrix3d::translation(viewport.centerPoint().asVector()) *
                  KxGeMatrix3d::scaling(scale) * view.viewingMatrix();
}

bool KxGsBaseVectorizeView::getModelToPaper(KxGeMatrix3d& transform) const {
  if (isValid_) transform = modelToPaper_;
  return isValid_;
}
