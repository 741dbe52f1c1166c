/*
 * Builds the picture of the current space as the user sees it, and answers whether a point or a
 * picture shows in the viewport in work. drawSeen first draws the space itself, cut along that
 * viewport if there is one. When the paper is current it then adds the model once for each open
 * viewport, each time in a separate picture that is cut before it is added. The questions use the
 * same outline in pixels as the cut, so they agree with what is drawn.
 */
#include "host/view/seen_space.h"

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/layouts.h"
#include "host/kxdb/viewed_through.h"
#include "host/kxdb/viewports_at.h"
#include "host/kxgi/replay.h"
#include "host/view/drawing_view.h"
#include "host/view/kept_view.h"
#include "host/view/pixel_distance.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/layout.h"
#include "kxdb/viewport.h"
#include "kxgs/vectorize_view.h"

namespace {

// Null when the drawing isn't open in a document.
SurfaceViews* viewsOf(const KxDbDatabase& drawing) {
  Document* document = Host::current().documents.find(&drawing);
  return document ? &document->view.surface.views : nullptr;
}

std::vector<KxGePoint3d> onScreen(SurfaceViews& views, const KxDbViewport& viewport) {
  std::vector<KxGePoint3d> outline = outlineOf(viewport);
  const KxGeMatrix3d toDevice = views.ofPaper().worldToDeviceMatrix();
  for (KxGePoint3d& corner : outline) corner = toDevice * corner;
  return outline;
}

// The same where the viewport's own view shows it, which fills whole pixels.
std::vector<KxGePoint3d> onScreen(const GsView& own, const KxDbViewport& viewport) {
  std::vector<KxGePoint3d> outline = outlineOf(viewport);
  const double width = viewport.width(), height = viewport.height();
  const KxGePoint3d lowerLeft = viewport.centerPoint() - KxGeVector3d{width / 2, height / 2, 0};
  // Each corner becomes a fraction of the viewport, (0,0) at its lower left and (1,1) at its upper
  // right, which the view's own screen matrix then turns into pixels. In a viewport 10 wide, a
  // corner 5 from the left edge gets 0.5.
  for (KxGePoint3d& corner : outline)
    corner = own.screenMatrix() *
             KxGePoint3d{(corner.x - lowerLeft.x) / width, (corner.y - lowerLeft.y) / height, 0};
  return outline;
}

// Null on the paper and without a layout.
const KxDbViewport* viewportInWork(const KxDbDatabase& drawing) {
  const KxDbLayout* layout = drawing.tilemode() ? nullptr : layoutOf(drawing);
  // The overall viewport stands for the paper, so being active there doesn't count as working in a
  // viewport.
  if (!layout || activeViewport(*layout) == layout->overallViewport()) return nullptr;
  return liveObject<KxDbViewport>(activeViewport(*layout));
}

// Its own camera has seen it then, so that no transform of the objects leads there.
void drawThroughCamera(Picture& onPaper, const KxDbViewport& viewport) {
  GsView camera;
  showKept(viewport, camera);
  const double width = viewport.width(), height = viewport.height();
  // The field takes the proportions of the viewport, since its edges are laid onto the viewport's
  // edges below.
  camera.setView(camera.position(), camera.target(), camera.upVector(), camera.fieldHeight() * width / height,
                 camera.fieldHeight(), KxGsView::kPerspective);
  Picture model(camera);
  drawSpace(model, viewport.database()->modelSpaceId());
  // Stretches the projected field, which runs from -1 to 1, to the size of the viewport and drops
  // the depth. In a viewport 8 wide, the field's right edge comes to lie 4 from the centre. The
  // product below works from right to left: view, projection, size, and last the place on the
  // paper.
  const KxGeMatrix3d fieldToPaper{{{width / 2, 0, 0, 0}, {0, height / 2, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 1}}};
  onPaper.add(model, KxGeMatrix3d::translation(viewport.centerPoint().asVector()) * fieldToPaper *
                         camera.projectionMatrix() * camera.viewingMatrix());
}

void drawModel(Picture& picture, SurfaceViews& views, const KxDbViewport& viewport) {
  KxGeMatrix3d toPaper;
  if (!KxGsBaseVectorizeView(viewport).getModelToPaper(toPaper)) return;
  const ViewedThrough through(viewport.objectId());
  // Collected apart, because cutting along this outline must not touch the paper or the other
  // viewports in the caller's picture.
  Picture model(views.ofPaper());
  if (viewport.perspectiveEnabled()) {
    drawThroughCamera(model, viewport);
  } else {
    // Must outlive the drawing of the space, whose objects it places on the paper.
    const KxGiModelTransform placed(model.geometry(), toPaper);
    drawSpace(model, viewport.database()->modelSpaceId());
  }
  model.cutAlong(onScreen(views, viewport));
  picture.add(model);
}

}  // namespace

void drawSeen(Picture& picture, SurfaceViews& views, const KxDbDatabase& drawing) {
  {
    // The block ends this before drawModel sets up the same for each viewport.
    const ViewedThrough inWork(drawing);
    drawSpace(picture, drawing);
  }
  if (const KxDbViewport* viewport = viewportInWork(drawing))
    picture.cutAlong(onScreen(views.current(), *viewport));
  // Viewports are added on the paper only; in model space there are none to look through.
  if (drawing.currentSpaceId() != drawing.paperSpaceId()) return;
  for (const KxDbObjectId id : openViewports(*liveObject<KxDbBlockTableRecord>(drawing.paperSpaceId())))
    drawModel(picture, views, *liveObject<KxDbViewport>(id));
}

bool isSeenInWork(const KxDbDatabase& drawing, const KxGePoint3d& point) {
  SurfaceViews* views = viewsOf(drawing);
  const KxDbViewport* viewport = viewportInWork(drawing);
  // Where no viewport cuts the space, every point counts as seen.
  if (!views || !viewport) return true;
  const KxGePoint3d pixel = views->current().worldToDeviceMatrix() * point;
  // PixelDistance measures from the origin, so the corners are counted from the pixel.
  std::vector<KxGeVector3d> outline;
  for (const KxGePoint3d& corner : onScreen(views->current(), *viewport))
    outline.push_back({corner.x - pixel.x, corner.y - pixel.y, 0});
  const PixelDistance away(outline, true);
  // A point up to one pixel outside of the outline still counts, so one on the very edge isn't
  // lost to rounding.
  return away.isInside || away.toEdge <= 1;
}

bool isSeenInWork(const KxDbDatabase& drawing, const Picture& picture) {
  SurfaceViews* views = viewsOf(drawing);
  const KxDbViewport* viewport = viewportInWork(drawing);
  // Without a viewport nothing is cut, and just an empty picture goes unseen.
  if (!views || !viewport) return !picture.elements().empty();
  Picture seen(views->current());
  // The cut is tried on a copy, which leaves the caller's picture whole.
  seen.add(picture);
  seen.cutAlong(onScreen(views->current(), *viewport));
  return !seen.elements().empty();
}

bool isCutInWork(const KxDbDatabase& drawing) { return viewportInWork(drawing); }
