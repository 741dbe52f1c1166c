/*
 * Finds the view that a pixel of a document's window falls in, or else the current view.
 */
#include "kxcore/view_at_pixel.h"

#include "host/host.h"
#include "host/kxcore/documents.h"

KxGsView* vrtfViewAtPixel(const POINT& pixel, const KxApDocument* document) {
  Document* shown = Host::current().documents.find(document);
  if (!shown) return nullptr;
  SurfaceViews& views = shown->view.surface.views;
  if (!shown->database->tilemode()) return &views.current();
  for (GsView* view : views.shown()) {
    KxGsPixelRect place;
    view->getViewport(place);
    // Pixel rows count downwards, so the upper edge has the smaller y. On a shared border the
    // first view wins.
    if (pixel.x >= place.lowerLeft.x && pixel.x <= place.upperRight.x && pixel.y >= place.upperRight.y &&
        pixel.y <= place.lowerLeft.y)
      return view;
  }
  return &views.current();
}
