#include "kxcore/zoom.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "host/host.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/working_drawing.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/viewed_through.h"
#include "host/kxgi/replay.h"
#include "host/kxgs/camera.h"
#include "host/kxgs/camera_plane.h"
#include "host/kxgs/fitting.h"
#include "host/kxgs/gs_view.h"
#include "kxcore/coordinates.h"
#include "kxcore/jig.h"
#include "kxdb/database.h"
#include "kxdb/header_variables.h"
#include "kxdb/open.h"
#include "kxdb/viewport.h"
#include "kxgi/extents.h"

namespace {

using Points = std::vector<KxGePoint3d>;

Points toEye(const KxGsView& view, Points world) {
  const KxGeMatrix3d toEye = view.viewingMatrix();
  for (KxGePoint3d& point : world) point = toEye * point;
  return world;
}

Points pointsOf(const Picture& picture) {
  Points points;
  for (const Picture::Element& element : picture.elements())
    points.insert(points.end(), element.points.begin(), element.points.end());
  return points;
}

// What lies behind the camera counts too.
KxGsView withoutPerspective(KxGsView view) {
  view.setView(view.position(), view.target(), view.upVector(), view.fieldWidth(), view.fieldHeight());
  return view;
}

// What a view has to show, in its eye coordinates, so that all that can be seen in the current space is
// there.
Points drawnPoints(const KxDbDatabase& database, const KxGsView& view) {
  const ViewedThrough inWork(database);
  if (view.isPerspective()) {
    Picture picture(withoutPerspective(view));
    drawSpace(picture, database);
    return toEye(view, pointsOf(picture));
  }
  const Box box = database.state().extents.of(database.currentSpaceId(), axesOf(view));
  const KxGeVector3d target = axesOf(view) * view.target().asVector();
  return box.isEmpty() ? Points() : Points{box.least - target, box.most - target};
}

Points limits(const KxDbDatabase& database) {
  const KxGePoint3d a = database.limmin(), b = database.limmax();
  return {a, {b.x, a.y, 0}, b, {a.x, b.y, 0}};
}

// Nobody sees how far away the target of a parallel view is, until he looks from another side or in
// perspective. So it comes among what is shown.
void aimAmong(KxGsView& view, const Points& eye) {
  if (eye.empty() || view.isPerspective() || view.isFrontClipped() || view.isBackClipped()) return;
  const auto [farthest, nearest] = std::minmax_element(
      eye.begin(), eye.end(), [](const KxGePoint3d& a, const KxGePoint3d& b) { return a.z < b.z; });
  if (farthest->z > 0 || nearest->z < 0) view.dolly(0, 0, (farthest->z + nearest->z) / 2);
}

// Points in eye coordinates.
void fit(KxGsView* view, const Points& eye) {
  if (!view || !mayChange(*view)) return;
  aimAmong(*view, eye);
  fitPoints(*view, eye);
}

// Points in world coordinates.
void show(KxGsView* view, const Points& world) {
  if (view) fit(view, toEye(*view, world));
}

// The length that the field must have so that it shows a height at a point.
double fieldFor(const KxGsView& view, double height, const KxGePoint3d& eye) {
  const double distance = view.position().distanceTo(view.target());
  const double depth = view.isPerspective() && distance > eye.z ? 1 - eye.z / distance : 1;
  return height / depth;
}

// How far before its camera a perspective view shows something between two pixels; its target is at 1.
class DepthsBetween {
 public:
  DepthsBetween(const KxGsView& view, const KxGePoint3d& least, const KxGePoint3d& most)
      : toDevice_(view.worldToDeviceMatrix()), least_(least), most_(most) {}

  void add(const Picture::Element& element) {
    const Points& points = element.points;
    for (std::size_t i = 1; i < points.size(); ++i) add(points[i - 1], points[i]);
    if (element.shape != Picture::Element::Line || points.size() == 1) add(points.back(), points.front());
  }
  bool isEmpty() const { return nearest_ > farthest_; }
  double nearest() const { return nearest_; }
  double farthest() const { return farthest_; }

 private:
  // How far inside each side of the window a point is seen; these grow evenly along a line.
  std::array<double, 4> inside(const KxGePoint3d& point) const {
    const auto row = [&](int i) {
      const auto& entry = toDevice_.entry[i];
      return entry[0] * point.x + entry[1] * point.y + entry[2] * point.z + entry[3];
    };
    const double x = row(0), y = row(1), depth = row(3);
    return {x - least_.x * depth, most_.x * depth - x, y - least_.y * depth, most_.y * depth - y};
  }

  void add(const KxGePoint3d& from, const KxGePoint3d& to) {
    const std::array<double, 4> first = inside(from), last = inside(to);
    double start = 0, end = 1;
    for (std::size_t i = 0; i < first.size(); ++i) {
      if (first[i] < 0 && last[i] < 0) return;
      if (first[i] < 0) start = std::max(start, first[i] / (first[i] - last[i]));
      if (last[i] < 0) end = std::min(end, first[i] / (first[i] - last[i]));
    }
    if (start > end) return;
    for (const double part : {start, end}) {
      const double depth = depthBefore(toDevice_, from + (to - from) * part);
      nearest_ = std::min(nearest_, depth);
      farthest_ = std::max(farthest_, depth);
    }
  }

  const KxGeMatrix3d toDevice_;
  const KxGePoint3d least_, most_;
  double nearest_ = std::numeric_limits<double>::infinity(), farthest_ = 0;
};

// The corners of a window on the screen. The camera moves aside for it, and what is nearer than the target,
// or farther away, would leave the picture: in perspective the corners lie as far away as what the window
// shows.
Points windowBetween(const KxGsView& view, const KxGePoint3d& a, const KxGePoint3d& b) {
  const KxGePoint3d least{std::min(a.x, b.x), std::min(a.y, b.y), 0};
  const KxGePoint3d most{std::max(a.x, b.x), std::max(a.y, b.y), 0};
  const KxGeMatrix3d fromDevice = view.worldToDeviceMatrix().inverse();
  const Points corners{fromDevice * least, fromDevice * KxGePoint3d{most.x, least.y, 0}, fromDevice * most,
                       fromDevice * KxGePoint3d{least.x, most.y, 0}};
  if (!view.isPerspective() || !workingDrawing()) return corners;
  const ViewedThrough inWork(*workingDrawing());
  Picture picture(view);
  drawSpace(picture, *workingDrawing());
  DepthsBetween depths(view, least, most);
  for (const Picture::Element& element : picture.elements()) depths.add(element);
  if (depths.isEmpty()) return corners;
  Points window;
  for (const KxGePoint3d& corner : corners)
    for (const double depth : {depths.nearest(), depths.farthest()})
      window.push_back(view.position() + (corner - view.position()) * depth);
  return window;
}

// Between two corners in the user's coordinate system. With the mouse he spans a window on the screen. When
// he has just typed the second one he means all that lies between them along his axes, however the view is
// turned.
Points cornersOfWindow(const KxGePoint3d& corner, const KxGePoint3d& opposite) {
  const auto typed = parsePoint(Host::current().prompts.lastInput, &corner);
  if (!typed || !typed->isEqualTo(opposite)) return {kxdbUcs2Wcs(corner), kxdbUcs2Wcs(opposite)};
  Points corners;
  for (const double x : {corner.x, opposite.x})
    for (const double y : {corner.y, opposite.y})
      for (const double z : {corner.z, opposite.z}) corners.push_back(kxdbUcs2Wcs(KxGePoint3d{x, y, z}));
  return corners;
}

Points wholeDrawing(const KxGsView& view) {
  if (!workingDrawing()) return {};
  Points points = toEye(view, limits(*workingDrawing())), drawn = drawnPoints(*workingDrawing(), view);
  points.insert(points.end(), drawn.begin(), drawn.end());
  return points;
}

// Of an entity that is as its drawing holds it; null when only drawing it tells.
const Box* knownBox(KxGiDrawable& drawable) {
  const auto* entity = KxDbEntity::cast(&drawable);
  const ObjectSlot* slot = entity ? findSlot(entity->objectId()) : nullptr;
  if (!slot || slot->writing || slot->presence != Presence::Live) return nullptr;
  if (!Host::current().drawings.viewedThrough.isNull()) return nullptr;
  const EntityBox& box = EntityBoxes::of(entity->objectId());
  return box.isTight && !box.dependsOnView ? &box : nullptr;
}

Box drawnBox(KxGiDrawable& drawable) {
  if (const Box* known = knownBox(drawable)) return *known;
  Picture picture{KxGsView()};
  picture.draw(drawable);
  return Box(pointsOf(picture));
}

}  // namespace

bool kxgiGetDrawableExtents(KxGiDrawable& drawable, KxGePoint3d& least, KxGePoint3d& most) {
  const Box box = drawnBox(drawable);
  least = box.least;
  most = box.most;
  return !box.isEmpty();
}

void kxedZoomWindow(const KxGePoint3d& corner, const KxGePoint3d& opposite, KxGsView* view) {
  if (!view) return;
  const KxGeMatrix3d toDevice = view->worldToDeviceMatrix();
  const Points corners = cornersOfWindow(corner, opposite);
  if (!areBeforeCamera(toDevice, corners)) return show(view, corners);
  Box onScreen;
  for (const KxGePoint3d& point : corners) onScreen.add(toDevice * point);
  show(view, windowBetween(*view, onScreen.least, onScreen.most));
}

void kxedZoomExtents(KxGsView* view) {
  if (!view || !workingDrawing()) return;
  const Points drawn = drawnPoints(*workingDrawing(), *view);
  fit(view, drawn.empty() ? toEye(*view, limits(*workingDrawing())) : drawn);
}

void kxedZoomAll(KxGsView* view) {
  if (view) fit(view, wholeDrawing(*view));
}
void kxedZoomVmax(KxGsView* view) { kxedZoomAll(view); }

void kxedZoomObject(KxGsView* view, const KxArray<KxDbObjectId>& ids) {
  if (!view) return;
  Picture picture(withoutPerspective(*view));
  for (const KxDbObjectId id : ids) {
    const KxDbObjectPointer<KxDbEntity> entity(id);
    if (entity) picture.draw(*entity);
  }
  show(view, pointsOf(picture));
}

void kxedZoomScale(KxGsView* view, double factor, int mode, CVrInputCenter*) {
  if (!view || !mayChange(*view) || !(factor > 0)) return;
  double height = view->fieldHeight();
  KxGsClientViewInfo info;
  view->getClientViewInfo(info);
  const KxDbObjectPointer<KxDbViewport> viewport(info.viewportObjectId);
  if (mode == 2 && viewport) height = viewport->height();
  if (mode == 0 && workingDrawing()) {
    const KxGeVector3d size = workingDrawing()->limmax() - workingDrawing()->limmin();
    height = std::max(std::abs(size.y), std::abs(size.x) * view->fieldHeight() / view->fieldWidth());
  }
  scaleField(*view, height / factor / view->fieldHeight());
}

void kxedZoomCenter(KxGsView* view, const KxGePoint3d& centre, double height) {
  if (!view || !mayChange(*view)) return;
  const KxGePoint3d eye = view->viewingMatrix() * kxdbUcs2Wcs(centre);
  aimAmong(*view, {eye});
  view->dolly(eye.x, eye.y, 0);
  if (height > 0) scaleField(*view, fieldFor(*view, height, eye) / view->fieldHeight());
}

void kxedZoomMinPnt(KxGsView* view, const KxGePoint3d& lowerLeft, double height) {
  if (!view || !mayChange(*view) || !(height > 0)) return;
  const KxGePoint3d eye = view->viewingMatrix() * kxdbUcs2Wcs(lowerLeft);
  const double width = height * view->fieldWidth() / view->fieldHeight();
  view->dolly(eye.x + width / 2, eye.y + height / 2, 0);
  scaleField(*view, fieldFor(*view, height, eye) / view->fieldHeight());
}

// The box stands upright in the drawing, whatever the view's twist.
void kxedZoomDynamic(KxGsView* view, const KxGePoint3d& lowerLeft, double width, double height) {
  const KxGeVector3d across{width, 0, 0}, up{0, height, 0};
  if (width > 0 && height > 0)
    show(view, {lowerLeft, lowerLeft + across, lowerLeft + up, lowerLeft + across + up});
}

int kxedZoomPrevious(KxGsView* view, IKstxDrawingSurface*) {
  auto* shown = dynamic_cast<GsView*>(view);
  if (!shown || shown->previous.empty()) return kKxEdNoPreviousView;
  Camera camera = shown->previous.back();
  shown->previous.pop_back();
  // The window may have another shape by now.
  camera.fieldWidth = camera.fieldHeight * proportionsOf(*shown);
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
  if (!workingDrawing()) return;
  Box box = workingDrawing()->state().extents.of(workingDrawing()->currentSpaceId(), {});
  if (box.isEmpty()) box = Box(limits(*workingDrawing()));
  lowerLeft = box.least;
  upperRight = box.most;
}

// What the drawing knows of itself isn't a change that the user made.
void kxedUpdateExtents(KxDbDatabase* database, KxGsView*) {
  if (!database) return;
  const Box box = database->state().extents.of(database->currentSpaceId(), {});
  const KxGePoint3d least = box.isEmpty() ? kKxDbNoExtmin : box.least;
  const KxGePoint3d most = box.isEmpty() ? kKxDbNoExtmax : box.most;
  const bool isModel = database->currentSpaceId() == database->modelSpaceId();
  if (least == (isModel ? database->extmin() : database->pextmin()) &&
      most == (isModel ? database->extmax() : database->pextmax()))
    return;
  const UnnoticedChange unnoticed(*database);
  isModel ? database->setExtmin(least) : database->setPextmin(least);
  isModel ? database->setExtmax(most) : database->setPextmax(most);
}
