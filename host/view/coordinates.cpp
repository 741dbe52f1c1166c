/*
 * Converts points between pixels, world coordinates and the user's coordinate system. The user's
 * axes come from the working database, and the view from the caller or else from a document. A
 * pixel alone fixes just a line of sight; pointedAt picks the point where that line meets the
 * user's working height.
 */
#include "kxcore/coordinates.h"

#include "host/kxdb/user_axes.h"
#include "host/kxgs/camera_plane.h"
#include "host/view/pointing.h"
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
  // Any link of this chain may be missing, which ends in null, so callers have to cope with having
  // no view.
  CVrInputCenter* view = document ? document->documentViewContextOf()->drawingView(true) : nullptr;
  CVrViewDevice* device = view ? view->viewDevice() : nullptr;
  IKstxDrawingSurface* surface = device ? device->drawingSurface() : nullptr;
  return surface ? surface->gsView() : nullptr;
}

}  // namespace

// The matrix leads from user to world coordinates. Without a drawing it is left untouched.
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
  // With depth 0 this gives one point on the line of sight, not one on a plane of the drawing.
  const KxGePoint3d pixel{static_cast<double>(x), static_cast<double>(y), 0};
  return view ? view->worldToDeviceMatrix().inverse() * pixel : KxGePoint3d();
}

KxGePoint3d pointedAt(const KxGsView& view, const KxGePoint3d& pixel, const KxDbDatabase& drawing) {
  const KxGePoint3d inView = view.worldToDeviceMatrix().inverse() * pixel;
  KxGeMatrix3d toWorld;
  if (!kxdbUcsMatrix(toWorld, &drawing)) return inView;
  const KxGeMatrix3d toUser = toWorld.inverse();
  // In perspective the sight runs from the camera through the pixel; otherwise it is the same for
  // the whole view.
  const KxGeVector3d sight =
      toUser * (view.isPerspective() ? inView - view.position() : view.target() - view.position());
  KxGePoint3d at = toUser * inView;
  // From z 10 with a sight of -5 per step, height 0 is reached after 2 steps. A sight.z of 0 makes
  // this unusable, which the next test catches before it is used.
  const double height = elevationInWork(drawing), way = (height - at.z) / sight.z;
  constexpr double kAlong = 1e-9;  // in proportion to the sight
  if (std::abs(sight.z) <= kAlong * sight.length()) return inView;
  at = at + sight * way;
  // Removes what rounding left over.
  at.z = height;
  // A plane met behind the camera isn't what the user points at.
  return isBeforeCamera(view.worldToDeviceMatrix(), toWorld * at) ? toWorld * at : inView;
}

KxGePoint3d vrtfPixel2Ucs(int x, int y, KxGsView* view, KxApDocument* document) {
  if (!view) view = viewOf(document);
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  if (!view || !drawing) return kxdbWcs2Ucs(vrtfPixel2Wcs(x, y, view, document));
  return kxdbWcs2Ucs(pointedAt(*view, {static_cast<double>(x), static_cast<double>(y), 0}, *drawing));
}

KxGeMatrix3d vrtfWorld2Screen(KxGsView* view, KxApDocument* document) {
  if (!view) view = viewOf(document);
  return view ? view->worldToDeviceMatrix() : KxGeMatrix3d::kIdentity;
}

KxGeMatrix3d vrtfScreen2World(KxGsView* view, KxApDocument* document) {
  // Without a view both directions are the identity.
  return vrtfWorld2Screen(view, document).inverse();
}
