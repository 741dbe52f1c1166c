/*
 * Gives transient drawables their common frame: subViewportDraw() puts the text's transformation
 * in place, works out the pixels per unit and then calls the derived draw(). The pixel scales it
 * stores also let pixelLength() follow the zoom after construction.
 */
#include "text/view/transient_object.h"

#include "access/host_view.h"
#include "access/variables.h"
#include "kxcore/drawing_view.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"

namespace {

constexpr unsigned kDrawableFlags = 0x101;  // as the host wants them of what changes from draw to draw

KxGeMatrix3d textToView(const InplaceSession& session) {
  return session.display.displayTransform() * session.model->layoutToWorld();
}

}  // namespace

TransientObject::TransientObject(InplaceSession& owner)
    : session(owner),
      surface(surfaceOf(currentDrawingView())),
      unitLength_(realVariable(L"VIEWSIZE").value_or(0) * 0.002) {}

TransientObject::~TransientObject() {
  if (surface) surface->removeTransient(this, 0);
}

double TransientObject::pixelLength() const {
  if (!session.editor.hostFlag()) return 0;
  const double length = (textToView(session).inverse() * KxGeVector3d{unitLength_, 0, 0}).length();
  const bool isDrawn = firstPixelScale_ != 0 && currentPixelScale_ != 0;
  // Zooming in from a scale of 10 to 20 halves the length, so it keeps its size on screen; before
  // the first draw the length is used as it is.
  return isDrawn ? length * firstPixelScale_ / currentPixelScale_ : length;
}

unsigned TransientObject::subSetAttributes(KxGiSubEntityTraits*) { return kDrawableFlags; }

bool TransientObject::subWorldDraw(KxGiWorldDraw*) { return false; }

void TransientObject::subViewportDraw(KxGiViewportDraw* view) {
  if (session.model->columns().count() == 0) return;
  const double scale = view->pixelsInUnitSquare(KxGePoint3d::kOrigin).x;
  if (firstPixelScale_ == 0) firstPixelScale_ = scale;
  // A scale of 0 stands for not drawn yet, so it isn't kept.
  if (scale != 0) currentPixelScale_ = scale;

  const KxGiModelTransform transform(view->geometry(), textToView(session));
  pixelsPerUnit = view->pixelsInUnitSquare(session.model->mtext()->location());
  pixelsPerUnit.x *= session.display.magnification();
  pixelsPerUnit.y *= session.display.magnification();
  // Pixel lengths are divided by this value, so zero and infinite scales stop here.
  if (std::isfinite(pixelsPerUnit.x) && pixelsPerUnit.x > 0) draw(*view);
}
