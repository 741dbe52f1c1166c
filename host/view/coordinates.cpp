#include "kxcore/coordinates.h"

#include "host/kxdb/user_axes.h"
#include "kxcore/documents.h"
#include "kxcore/drawing_view.h"
#include "kxcore/system.h"
#include "kxdb/database.h"
#include "kxdb/services.h"

namespace {

KxGeMatrix3d ucsToWorld() {
  KxGeMatrix3d matrix;
  kxdbUcsMatrix(matrix, kxdbHostApplicationServices()->workingDatabase());
  return matrix;
}

// Of the current document when none is given.
KxGsView* viewOf(KxApDocument* document) {
  if (!document) document = CVrSystem::instance()->vrDocumentServices()->currentDocument();
  CVrInputCenter* view = document ? document->documentViewContextOf()->drawingView(true) : nullptr;
  CVrViewDevice* device = view ? view->viewDevice() : nullptr;
  IKstxDrawingSurface* surface = device ? device->drawingSurface() : nullptr;
  return surface ? surface->gsView() : nullptr;
}

}  // namespace

bool kxdbUcsMatrix(KxGeMatrix3d& matrix, const KxDbDatabase* drawing) {
  if (!drawing) return false;
  const UserAxes axes(*drawing);
  matrix = KxGeMatrix3d::alignment(axes.origin, axes.x, axes.y, axes.x.crossProduct(axes.y));
  return true;
}

KxGePoint3d kxdbWcs2Ucs(const KxGePoint3d& point) { return ucsToWorld().inverse() * point; }
KxGeVector3d kxdbWcs2Ucs(const KxGeVector3d& displacement) { return ucsToWorld().inverse() * displacement; }
KxGePoint3d kxdbUcs2Wcs(const KxGePoint3d& point) { return ucsToWorld() * point; }
KxGeVector3d kxdbUcs2Wcs(const KxGeVector3d& displacement) { return ucsToWorld() * displacement; }

KxGePoint3d vrtfPixel2Wcs(int x, int y, KxGsView* view, KxApDocument* document) {
  if (!view) view = viewOf(document);
  const KxGePoint3d pixel{static_cast<double>(x), static_cast<double>(y), 0};
  return view ? view->worldToDeviceMatrix().inverse() * pixel : KxGePoint3d();
}

KxGePoint3d vrtfPixel2Ucs(int x, int y, KxGsView* view, KxApDocument* document) {
  return kxdbWcs2Ucs(vrtfPixel2Wcs(x, y, view, document));
}

KxGeMatrix3d vrtfWorld2Screen(KxGsView* view, KxApDocument* document) {
  if (!view) view = viewOf(document);
  return view ? view->worldToDeviceMatrix() : KxGeMatrix3d::kIdentity;
}

KxGeMatrix3d vrtfScreen2World(KxGsView* view, KxApDocument* document) {
  return vrtfWorld2Screen(view, document).inverse();
}
