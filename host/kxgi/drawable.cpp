/*
 * Holds the defaults for drawables that override nothing, which set no attributes and draw
 * nothing, and the out-of-line destructors of the drawing interfaces.
 */
#include "kxgi/drawable.h"

#include "kxgi/draw.h"

KXRX_DEFINE_ABSTRACT(KxGiDrawable, KxRxObject)

unsigned KxGiDrawable::subSetAttributes(KxGiSubEntityTraits*) { return 0; }
bool KxGiDrawable::subWorldDraw(KxGiWorldDraw*) { return true; }
void KxGiDrawable::subViewportDraw(KxGiViewportDraw*) {}

KxGiGeometry::~KxGiGeometry() = default;
KxGiViewportGeometry::~KxGiViewportGeometry() = default;
KxGiWorldDraw::~KxGiWorldDraw() = default;
KxGiViewportDraw::~KxGiViewportDraw() = default;
