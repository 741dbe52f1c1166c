#include "tables/overlay/shown_overlay.h"

#include <utility>

#include "access/host_access.h"
#include "access/host_view.h"

void ShownOverlay::show(int options) {
  IKstxDrawingSurface* surface = surfaceOf(drawingViewOf(currentViewContext()));
  if (surface_) std::exchange(surface_, nullptr)->removeTransient(&drawable, 0);
  if (!surface) return;
  surface->addTransient(&drawable, kTableOverlayGroup, options);
  surface->update();
  surface_ = surface;
}

void ShownOverlay::hide() {
  drawable.tableId = KxDbObjectId();
  drawable.reset();
  IKstxDrawingSurface* surface = std::exchange(surface_, nullptr);
  if (!surface) return;
  surface->removeTransient(&drawable, 0);
  surface->update();
}
