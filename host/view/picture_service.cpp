/*
 * Draws entities, a block or the views of the current document into a device context. The entity
 * and block calls both go through paint, which sets up a view, lets its caller fill a Picture,
 * fits the view to the result unless the look keeps it, and then puts the picture on the context.
 * drawCurrentLayout instead repeats the views shown now, one after the other, scaled to the size
 * asked for. An interrupt set beforehand reaches each Picture, and an aborted drawing makes the
 * answer false.
 */
#include "host/view/picture_service.h"

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxgi/painting.h"
#include "host/kxgi/replay.h"
#include "host/kxgs/camera.h"
#include "host/kxgs/fitting.h"
#include "host/kxgs/pixel.h"
#include "host/view/drawing_view.h"
#include "host/view/surface_views.h"
#include "kxdb/entity.h"
#include "platform/machine/call_log.h"
#include "platform/machine/clock.h"
#include "platform/machine/machine.h"

KXRX_DEFINE_ABSTRACT(KxGiPictureService, KxRxObject)

namespace {

// Looks as the current view of the drawing does, from above when it isn't shown.
KxGsView viewOnto(const KxDbDatabase& drawing, const RECT& place) {
  KxGsView view;
  Document* document = Host::current().documents.current();
  if (document && document->database.get() == &drawing)
    Camera(document->view.surface.views.current()).applyTo(view);
  // Pixel rows count downwards, so the lower left corner takes the bottom of the place, which is
  // the larger y.
  view.setViewport({{place.left, place.bottom}, {place.right, place.top}});
  return view;
}

// Shows all that the view showed, in the proportions of its place.
void widenField(KxGsView& view, const RECT& place) {
  const double proportion = double(place.right - place.left) / (place.bottom - place.top);
  Camera camera(view);
  // Just the side that is too short grows, so nothing is lost at the edges. A field of 40 by 20
  // becomes 60 by 20 in a place of 300 by 100, and 40 by 40 in one of 100 by 100.
  if (camera.fieldWidth < camera.fieldHeight * proportion)
    camera.fieldWidth = camera.fieldHeight * proportion;
  else
    camera.fieldHeight = camera.fieldWidth / proportion;
  camera.applyTo(view);
}

void showWhole(KxGsView& view, const Picture& picture) {
  std::vector<KxGePoint3d> points;
  const KxGeMatrix3d toEye = view.viewingMatrix();
  for (const Picture::Element& element : picture.elements())
    for (const KxGePoint3d& point : element.points) points.push_back(toEye * point);
  fitPoints(view, std::move(points));
}

template <typename Draw>
bool paint(const KxDbDatabase& drawing, HDC context, const RECT& place, const KxGiPictureLook& look,
           KxInterrupt* interrupt, Draw draw) {
  // Besides having no room for a picture, a place without height would make widenField divide by
  // zero.
  if (place.right <= place.left || place.bottom <= place.top) return false;
  KxGsView view = viewOnto(drawing, place);
  widenField(view, place);
  Picture picture(view, interrupt);
  draw(picture);
  // The fit needs the points of the whole picture, so it has to wait until draw is done. The
  // elements aren't collected again for the changed view.
  if (!look.keepsView) showWhole(view, picture);
  paintPicture(picture, view, context, look);
  // What was collected before an abort has been painted all the same.
  return !picture.regenAbort();
}

}  // namespace

bool PictureService::drawEntities(KxDbDatabase& drawing, HDC context, const RECT& place,
                                  const KxArray<KxDbEntity*>& entities, const KxGiPictureLook& look) {
  return paint(drawing, context, place, look, interrupt_, [&](Picture& picture) {
    for (KxDbEntity* entity : entities)
      if (!picture.regenAbort()) picture.draw(*entity);
  });
}

bool PictureService::drawBlock(KxDbDatabase& drawing, HDC context, const RECT& place, KxDbObjectId block,
                               const KxGiPictureLook& look) {
  if (block.isErased()) return false;
  // An erased block takes no time, while a place that paint refuses still does.
  Machine::current().clock.advance(drawingTime);
  return paint(drawing, context, place, look, interrupt_,
               [&](Picture& picture) { drawSpace(picture, block); });
}

bool PictureService::drawCurrentLayout(HDC context, int width, int height) {
  Document* document = Host::current().documents.current();
  if (!document || width <= 0 || height <= 0) return false;
  const KxDbDatabase& drawing = *document->database;
  SurfaceViews& views = document->view.surface.views;
  const KxGsPixelRect window = views.place();
  // From a window of 800 by 600 to a size of 400 by 300 both factors are 0.5, and a corner 200
  // pixels right of the window's left edge lands at 100.
  const double scaleX = double(width) / (window.upperRight.x - window.lowerLeft.x);
  const double scaleY = double(height) / (window.lowerLeft.y - window.upperRight.y);
  for (const GsView* shown : views.shown()) {
    KxGsPixelRect pixels;
    shown->getViewport(pixels);
    const auto scaled = [&](const POINT& corner) {
      return toPixel(KxGePoint3d{(corner.x - window.lowerLeft.x) * scaleX,
                                 (corner.y - window.upperRight.y) * scaleY, 0});
    };
    KxGsView view;
    Camera(*shown).applyTo(view);
    view.setViewport({scaled(pixels.lowerLeft), scaled(pixels.upperRight)});
    view.getViewport(pixels);
    Picture picture(view, interrupt_);
    // With tilemode off one of the shown views is the paper itself; the others show model space,
    // as do all views with tilemode on.
    const bool isPaper = !drawing.tilemode() && shown == &views.ofPaper();
    drawSpace(picture, isPaper ? drawing.paperSpaceId() : drawing.modelSpaceId());
    // IntersectClipRect can only shrink the clip region, so without the restore the next view
    // would be cut to its overlap with this one.
    const int saved = SaveDC(context);
    IntersectClipRect(context, pixels.lowerLeft.x, pixels.upperRight.y, pixels.upperRight.x,
                      pixels.lowerLeft.y);
    paintPicture(picture, view, context, {});
    RestoreDC(context, saved);
    if (picture.regenAbort()) return false;
  }
  return true;
}

// Leaves an entry in the call log, and none of the drawing methods asks for it.
void PictureService::setSwitchA(bool on) {
  Machine::current().calls.add(L"picture service's switch A", L"%d", on);
}
void PictureService::setSwitchB(bool on) {
  Machine::current().calls.add(L"picture service's switch B", L"%d", on);
}
