/*
 * Finds the entities of a drawing's current space that lie inside an area of the screen or reach
 * into it. Boxes, turned into pixels by ScreenArea, first weed out what is clearly elsewhere; what
 * remains is drawn into a Picture where the box can't decide. The view is the current document's
 * and the points are converted with the working database's axes, so the database passed in has to
 * belong with both.
 */
#include "host/view/area_picking.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxdb/viewed_through.h"
#include "host/kxgi/entity_boxes.h"
#include "host/kxgi/picture.h"
#include "host/view/drawing_view.h"
#include "host/view/seen_space.h"
#include "kxcore/coordinates.h"
#include "kxdb/block.h"
#include "kxdb/database.h"

namespace {

// What the boxes of entities tell about an area of the screen.
class ScreenArea {
 public:
  ScreenArea(const KxGsView& view, const std::vector<KxGePoint3d>& corners)
      : toPixels_(view.worldToDeviceMatrix()), tellsNothing_(view.isPerspective()), around_(corners) {
    // Widens the area so that rounding doesn't exclude what lies on its edge: corners at 100 and
    // 200 pixels accept 99.99 to 200.01. Depth is left open, since only the place on the screen
    // counts.
    constexpr double kUnseen = 0.01;  // pixels
    around_.least = {around_.least.x - kUnseen, around_.least.y - kUnseen, -Box::kNone};
    around_.most = {around_.most.x + kUnseen, around_.most.y + kUnseen, Box::kNone};
  }

  bool contains(const KxGePoint3d& pixel) const { return around_.contains(Box({pixel})); }
  // In perspective a box proves nothing, so this says no and mayTouch says yes. Both answers send
  // the entity on to be drawn.
  bool contains(const EntityBox& own) const {
    const Box pixels = toPixels_(own);
    return !tellsNothing_ && !pixels.isEmpty() && around_.contains(pixels);
  }
  // A coarse test that may let too many through; callers check the rest exactly.
  bool mayTouch(const EntityBox& own) const {
    const Box pixels = toPixels_(own);
    return tellsNothing_ || (pixels.least.x <= around_.most.x && pixels.most.x >= around_.least.x &&
                             pixels.least.y <= around_.most.y && pixels.most.y >= around_.least.y);
  }

 private:
  const BoxTransform toPixels_;
  const bool tellsNothing_;
  Box around_;
};

std::vector<KxDbObjectId> touching(const KxDbDatabase& database, const ScreenArea& area) {
  const ViewedThrough inWork(database);
  return shownEntities(*liveObject<KxDbBlockTableRecord>(database.currentSpaceId()),
                       [&](const EntityBox& own) { return area.mayTouch(own); });
}

// A block reference shows something if one of its attributes or entities does, looked up through
// nested references as deep as they go. An empty block shows nothing.
bool showsAnything(KxDbObjectId id) {
  const auto* reference = plainReference(id);
  if (!reference) return !EntityBoxes::of(id).isEmpty();
  const KxArray<KxDbObjectId> texts = reference->attributeIds();
  const ShownBlock block(*reference);
  return std::any_of(texts.begin(), texts.end(), showsAnything) ||
         std::any_of(block.entities().begin(), block.entities().end(), showsAnything);
}

const KxGsView& currentView() { return Host::current().documents.current()->view.surface.views.current(); }

}  // namespace

std::vector<KxDbObjectId> entitiesBetween(const KxDbDatabase& database, const KxGePoint3d& corner,
                                          const KxGePoint3d& opposite) {
  const KxGsView& view = currentView();
  const KxGeMatrix3d toDevice = view.worldToDeviceMatrix();
  const ScreenArea area(view, {toDevice * kxdbUcs2Wcs(corner), toDevice * kxdbUcs2Wcs(opposite)});
  const bool isCut = isCutInWork(database);
  EntityBoxes& boxes = EntityBoxes::of(database);
  const auto isWhole = [&](KxDbObjectId id) {
    // A box inside the area spares the drawing, but not when the view in work is cut, since then
    // the box doesn't tell what is visible.
    if (!isCut && area.contains(boxes.find(id))) return showsAnything(id);
    Picture picture(view);
    picture.draw(*liveObject<KxDbEntity>(id));
    // Refused before the points are tested, as their pixels alone wouldn't show this.
    if (picture.reachesBehind()) return false;
    for (const Picture::Element& element : picture.elements())
      for (const KxGePoint3d& point : element.points)
        if (!area.contains(toDevice * point)) return false;
    return isSeenInWork(database, picture);
  };
  std::vector<KxDbObjectId> inside = touching(database, area);
  std::erase_if(inside, [&](KxDbObjectId id) { return !isWhole(id); });
  return inside;
}

std::vector<KxDbObjectId> entitiesTouching(const KxDbDatabase& database, const KxGePoint3d& corner,
                                           const KxGePoint3d& opposite) {
  const KxGeMatrix3d toDevice = currentView().worldToDeviceMatrix(), fromDevice = toDevice.inverse();
  // The rectangle is completed in pixels, because its sides needn't follow the user's axes. From
  // (10, 20) and (50, 80) come (50, 20) and (10, 80), each with the depth of the corner whose y it
  // shares.
  const KxGePoint3d a = toDevice * kxdbUcs2Wcs(corner), b = toDevice * kxdbUcs2Wcs(opposite);
  std::vector<KxGePoint3d> corners;
  for (const KxGePoint3d& at : {a, KxGePoint3d{b.x, a.y, a.z}, b, KxGePoint3d{a.x, b.y, b.z}})
    corners.push_back(kxdbWcs2Ucs(fromDevice * at));
  return entitiesAcross(database, corners);
}

bool isLeftOf(const KxGePoint3d& point, const KxGePoint3d& other) {
  const KxGeMatrix3d toDevice = currentView().worldToDeviceMatrix();
  return (toDevice * kxdbUcs2Wcs(point)).x < (toDevice * kxdbUcs2Wcs(other)).x;
}

std::vector<KxDbObjectId> entitiesAcross(const KxDbDatabase& database,
                                         const std::vector<KxGePoint3d>& polygon) {
  constexpr LONG kPixels = 10000;
  // A copy, so that the larger viewport leaves the view on the screen alone. From here on pixels
  // must come from this copy's matrix, not from the current view's.
  KxGsView view = currentView();
  view.setViewport({{0, kPixels}, {kPixels, 0}});
  const KxGeMatrix3d toDevice = view.worldToDeviceMatrix();
  std::vector<KxGePoint3d> corners;
  for (const KxGePoint3d& corner : polygon) corners.push_back(toDevice * kxdbUcs2Wcs(corner));
  std::vector<KxDbObjectId> across = touching(database, ScreenArea(view, corners));
  std::erase_if(across, [&](KxDbObjectId id) {
    Picture picture(view);
    picture.draw(*liveObject<KxDbEntity>(id));
    // The box around a polygon is larger than the polygon, so what remains after the cut decides.
    picture.cutAlong(corners);
    return picture.elements().empty();
  });
  return across;
}
