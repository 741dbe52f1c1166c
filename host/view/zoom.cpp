#include "kxcore/zoom.h"

#include <algorithm>
#include <limits>

#include "host/host.h"
#include "host/kxgi/replay.h"
#include "kxcore/coordinates.h"
#include "kxdb/viewport.h"
#include "kxgi/extents.h"

namespace {

using Points = std::vector<KxGePoint3d>;

// The smallest box around some points.
struct Box {
  static constexpr double kNone = std::numeric_limits<double>::infinity();
  KxGePoint3d least{kNone, kNone, kNone};
  KxGePoint3d most{-kNone, -kNone, -kNone};

  explicit Box(const Points& points) {
    for (const KxGePoint3d& p : points) {
      least = {std::min(least.x, p.x), std::min(least.y, p.y), std::min(least.z, p.z)};
      most = {std::max(most.x, p.x), std::max(most.y, p.y), std::max(most.z, p.z)};
    }
  }
  bool isEmpty() const { return least.x > most.x; }
};

KxDbDatabase* drawing() { return kxdbHostApplicationServices()->workingDatabase(); }

Points pointsOf(const Picture& picture) {
  Points points;
  for (const Picture::Element& element : picture.elements())
    points.insert(points.end(), element.points.begin(), element.points.end());
  return points;
}

// Of all that can be seen in the current space.
Points drawnPoints(const KxDbDatabase& database, const KxGsView& view) {
  Picture picture(view);
  drawSpace(picture, database);
  return pointsOf(picture);
}

Points limits(const KxDbDatabase& database) {
  const KxGePoint3d a = database.limmin(), b = database.limmax();
  return {a, {b.x, a.y, 0}, b, {a.x, b.y, 0}};
}

// Where the view shows a point: in eye coordinates, in the plane through the target.
KxGePoint3d inField(const KxGsView& view, const KxGePoint3d& world) {
  const KxGePoint3d at = view.projectionMatrix() * (view.viewingMatrix() * world);
  return {at.x * view.fieldWidth() / 2, at.y * view.fieldHeight() / 2, 0};
}

// Shows a rectangle of the field, or moves to its middle when it has no size.
void showField(KxGsView& view, const KxGePoint3d& centre, const KxGeVector3d& size) {
  const KxGeMatrix3d toWorld = view.viewingMatrix().inverse();
  view.zoomExtents(toWorld * (centre - size * 0.5), toWorld * (centre + size * 0.5));
}

// Of the view's proportions.
KxGeVector3d sizeOfHeight(const KxGsView& view, double height) {
  return {height * view.fieldWidth() / view.fieldHeight(), height, 0};
}

void fit(KxGsView* view, const Points& world) {
  if (!view || !mayChange(*view) || world.empty()) return;
  Points shown;
  for (const KxGePoint3d& point : world) shown.push_back(inField(*view, point));
  const Box box(shown);
  const KxGeVector3d size = box.most - box.least;
  showField(*view, box.least + size * 0.5, size);
}

Points wholeDrawing(const KxGsView& view) {
  if (!drawing()) return {};
  Points points = limits(*drawing()), drawn = drawnPoints(*drawing(), view);
  points.insert(points.end(), drawn.begin(), drawn.end());
  return points;
}

}  // namespace

bool kxgiGetDrawableExtents(KxGiDrawable& drawable, KxGePoint3d& least, KxGePoint3d& most) {
  Picture picture{KxGsView()};
  picture.draw(drawable);
  const Box box(pointsOf(picture));
  least = box.least;
  most = box.most;
  return !box.isEmpty();
}

void kxedZoomWindow(const KxGePoint3d& corner, const KxGePoint3d& opposite, KxGsView* view) {
  fit(view, {kxdbUcs2Wcs(corner), kxdbUcs2Wcs(opposite)});
}

void kxedZoomExtents(KxGsView* view) {
  if (!view || !drawing()) return;
  const Points drawn = drawnPoints(*drawing(), *view);
  fit(view, drawn.empty() ? limits(*drawing()) : drawn);
}

void kxedZoomAll(KxGsView* view) {
  if (view) fit(view, wholeDrawing(*view));
}
void kxedZoomVmax(KxGsView* view) { kxedZoomAll(view); }

void kxedZoomObject(KxGsView* view, const KxArray<KxDbObjectId>& ids) {
  if (!view) return;
  Picture picture(*view);
  for (const KxDbObjectId id : ids) {
    const KxDbObjectPointer<KxDbEntity> entity(id);
    if (entity) picture.draw(*entity);
  }
  fit(view, pointsOf(picture));
}

void kxedZoomScale(KxGsView* view, double factor, int mode, CVrInputCenter*) {
  if (!view || !mayChange(*view) || !(factor > 0)) return;
  double height = view->fieldHeight();
  KxGsClientViewInfo info;
  view->getClientViewInfo(info);
  const KxDbObjectPointer<KxDbViewport> viewport(info.viewportObjectId);
  if (mode == 2 && viewport) height = viewport->height();
  if (mode == 0 && drawing()) {
    const KxGeVector3d size = drawing()->limmax() - drawing()->limmin();
    height = std::max(size.y, size.x * view->fieldHeight() / view->fieldWidth());
  }
  showField(*view, {}, sizeOfHeight(*view, height / factor));
}

void kxedZoomCenter(KxGsView* view, const KxGePoint3d& centre, double height) {
  if (view && mayChange(*view))
    showField(*view, inField(*view, kxdbUcs2Wcs(centre)), sizeOfHeight(*view, std::max(height, 0.0)));
}

void kxedZoomMinPnt(KxGsView* view, const KxGePoint3d& lowerLeft, double height) {
  if (!view || !mayChange(*view) || !(height > 0)) return;
  const KxGeVector3d size = sizeOfHeight(*view, height);
  showField(*view, inField(*view, kxdbUcs2Wcs(lowerLeft)) + size * 0.5, size);
}

void kxedZoomDynamic(KxGsView* view, const KxGePoint3d& lowerLeft, double width, double height) {
  if (width > 0 && height > 0) fit(view, {lowerLeft, lowerLeft + KxGeVector3d{width, height, 0}});
}

int kxedZoomPrevious(KxGsView* view, IKstxDrawingSurface*) {
  auto* shown = dynamic_cast<GsView*>(view);
  if (!shown || shown->previous.empty()) return kKxEdNoPreviousView;
  Camera camera = shown->previous.back();
  shown->previous.pop_back();
  // The window may have another shape by now.
  camera.fieldWidth = camera.fieldHeight * shown->fieldWidth() / shown->fieldHeight();
  camera.applyTo(*shown);
  return RTNORM;
}

void kxedGetCurExtents(KxGsView* view, KxGePoint3d& lowerLeft, KxGePoint3d& upperRight) {
  if (!view) return;
  const KxGeMatrix3d toWorld = view->viewingMatrix().inverse();
  const KxGePoint3d corner{view->fieldWidth() / 2, view->fieldHeight() / 2, 0};
  lowerLeft = toWorld * KxGePoint3d{-corner.x, -corner.y, 0};
  upperRight = toWorld * corner;
}

void kxedGetAllExtents(KxGePoint3d& lowerLeft, KxGePoint3d& upperRight) {
  if (!drawing()) return;
  const KxGsView plan;
  const Points drawn = drawnPoints(*drawing(), plan);
  const Box box(drawn.empty() ? limits(*drawing()) : drawn);
  lowerLeft = box.least;
  upperRight = box.most;
}

void kxedUpdateExtents(KxDbDatabase* database, KxGsView*) {
  if (!database) return;
  const Box box(drawnPoints(*database, KxGsView()));
  const KxGePoint3d least = box.isEmpty() ? kKxDbNoExtmin : box.least;
  const KxGePoint3d most = box.isEmpty() ? kKxDbNoExtmax : box.most;
  const bool isModel = database->tilemode();
  if (least == (isModel ? database->extmin() : database->pextmin()) &&
      most == (isModel ? database->extmax() : database->pextmax()))
    return;
  isModel ? database->setExtmin(least) : database->setPextmin(least);
  isModel ? database->setExtmax(most) : database->setPextmax(most);
}
