/*
 * Decides which entities lie wholly or partly in a rectangle or polygon that the user gives in his
 * coordinates. World points are taken into coordinates that start at the first corner and make the
 * area about 256 units wide, so the same tolerances serve at any zoom. Boxes sort out most of the
 * work cheaply; what they leave open is drawn in pieces, which are tested point by point or cut
 * along the area. A window refers to its view and must not outlive it.
 */
#include "host/view/pick_window.h"

#include <algorithm>
#include <cmath>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/input_state.h"
#include "host/kxcore/prompts.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxdb/viewed_through.h"
#include "host/kxgs/camera_plane.h"
#include "host/view/drawing_view.h"
#include "host/view/entity_pieces.h"
#include "host/view/seen_space.h"
#include "kxcore/coordinates.h"
#include "kxdb/block.h"
#include "kxdb/database.h"

namespace {

// An area has coordinates of its own, in which it is neither small nor far away. So what lies in it doesn't
// depend on how much of the screen it takes.
constexpr double kAcross = 256;
constexpr double kBorder = 1.0 / (1 << 15);  // counts as inside, for what was rounded

const KxGsView& currentView() { return Host::current().documents.current()->view.surface.views.current(); }

// Of those coordinates, for an area of a size. Far from the origin numbers are less exact.
double unitFor(double size, const KxGePoint3d& place) {
  constexpr double kExact = 1e-6;
  // Never zero, so the matrices built with it can be inverted even when both corners are the same.
  // A window without size at x = 1000000 counts as 1 wide, which makes the unit 1/256.
  const double least = kExact * std::max({std::abs(place.x), std::abs(place.y), std::abs(place.z), kExact});
  return std::max(size, least) / kAcross;
}

// Upright on the screen.
KxGeMatrix3d ownToDevice(const Box& pixels, const KxGePoint3d& origin) {
  const KxGeVector3d size = pixels.most - pixels.least;
  const double unit = unitFor(std::max(size.x, size.y), origin);
  // One unit for both axes keeps the proportions, and depth passes through unchanged.
  return {{{unit, 0, 0, origin.x}, {0, unit, 0, origin.y}, {0, 0, 1, 0}, {0, 0, 0, 1}}};
}

// The same in a plane of two axes; not invertible where the view shows only its edge.
KxGeMatrix3d ownToDevice(const KxGeMatrix3d& toDevice, const KxGePoint3d& origin, const KxGeVector3d& x,
                         const KxGeVector3d& y) {
  // The third axis is left zero, and the row set below hands depth straight through. So the
  // inverse takes a point of the screen to the place in the plane that is seen there, whatever its
  // depth.
  KxGeMatrix3d inPlane = toDevice * KxGeMatrix3d::alignment(origin, x, y, {});
  for (int column = 0; column < 4; ++column) inPlane.entry[2][column] = column == 2;
  return inPlane;
}

bool showsEdgeOnly(const KxGeMatrix3d& ownToDevice) {
  constexpr double kFlat = 1e-6;
  const KxGePoint3d origin = ownToDevice * KxGePoint3d();
  const KxGeVector3d x = ownToDevice * KxGePoint3d{1, 0, 0} - origin,
                     y = ownToDevice * KxGePoint3d{0, 1, 0} - origin;
  // Compares the sine of the angle between the two axes as they appear on the screen. An axis that
  // shrinks to a point gives 0 <= 0 and so counts as an edge too.
  return std::abs(x.x * y.y - x.y * y.x) <= kFlat * x.length() * y.length();
}

std::vector<KxDbObjectId> entitiesWhere(const KxDbDatabase& drawing, const BoxTest& matters) {
  const ViewedThrough inWork(drawing);
  return shownEntities(*liveObject<KxDbBlockTableRecord>(drawing.currentSpaceId()), matters);
}

BoxTest nearTo(const KxGsView& view, const BoxTransform& toOwn, const Box& bounds) {
  // In perspective every box passes, because one that reaches behind the camera has no usable
  // outline on the screen. The test holds references to the view, the transform and the bounds,
  // which must all live as long as it does.
  return [&](const EntityBox& box) { return view.isPerspective() || bounds.touches(toOwn(box)); };
}

// Goes down through nested references until something has a box that isn't empty. A reference to a
// block with nothing to draw answers false.
bool showsAnything(KxDbObjectId id) {
  const auto* reference = plainReference(id);
  if (!reference) return !EntityBoxes::of(id).isEmpty();
  const ShownBlock block(*reference);
  return std::any_of(block.texts().begin(), block.texts().end(), showsAnything) ||
         std::any_of(block.entities().begin(), block.entities().end(), showsAnything);
}

Box aroundAtAnyDepth(const std::vector<KxGePoint3d>& corners) {
  Box box(corners);
  box.least = {box.least.x - kBorder, box.least.y - kBorder, -Box::kNone};
  box.most = {box.most.x + kBorder, box.most.y + kBorder, Box::kNone};
  return box;
}

std::vector<KxGePoint3d> cornersOf(const Box& box) {
  const auto& [least, most] = box;
  // In order around the box, as cutting along an outline needs them; depth is dropped.
  return {{least.x, least.y}, {most.x, least.y}, {most.x, most.y}, {least.x, most.y}};
}

}  // namespace

PickWindow::Rectangle::Rectangle(const KxGeMatrix3d& toWorld, const KxGePoint3d& opposite)
    : fromWorld(toWorld.inverse()), bounds(aroundAtAnyDepth({{}, fromWorld * opposite})) {
  bounds.least.z = -kBorder;
  bounds.most.z = kBorder;
}

// First what lies in its plane, from one side and from the other: cutting along an outline tells no depth.
Picture PickWindow::Rectangle::part(const KxGsView& view, const Picture& whole) const {
  // The last row yields a depth of z + kBorder + kNearestDepth, or the same with -z. That falls to
  // kNearestDepth at z = -kBorder and at z = kBorder, so cutting with both leaves a thin layer
  // around the plane.
  const auto lookingAlong = [](double z) {
    KxGeMatrix3d camera;
    camera.entry[3][2] = z;
    camera.entry[3][3] = kBorder + kNearestDepth;
    return camera;
  };
  const KxGeMatrix3d toWorld = fromWorld.inverse();
  Picture level(view);
  level.subEntityTraits().setFillType(kKxGiFillAlways);
  // The points are handed on in the rectangle's coordinates; this brings them back to the world,
  // where the new picture expects them.
  const KxGiModelTransform placed(level.geometry(), toWorld);
  for (const Picture::Element& element : whole.elements()) {
    const bool isArea =
        element.shape == Picture::Element::Area || element.shape == Picture::Element::Character;
    std::vector<KxGePoint3d> points;
    for (const KxGePoint3d& point : element.points) points.push_back(fromWorld * point);
    // An outline is cut as an open line, so its first point is repeated to keep the closing side.
    if (element.shape == Picture::Element::Outline) points.push_back(points.front());
    for (const auto& above : partsBeforeCamera(lookingAlong(1), points, isArea))
      for (const auto& part : partsBeforeCamera(lookingAlong(-1), above, isArea)) {
        const int count = static_cast<int>(part.size());
        isArea ? level.geometry().polygon(count, part.data()) : level.geometry().polyline(count, part.data());
      }
  }
  // The layer is thin but still endless along the plane; this takes away what lies beyond the
  // sides.
  level.cutAlong(cornersOf(bounds), fromWorld);
  return level;
}

PickWindow::PickWindow(const KxGsView& view, const KxGeMatrix3d& ownToDevice, const KxGePoint3d& opposite)
    : view_(view),
      toDevice_(view.worldToDeviceMatrix()),
      toOwn_(ownToDevice.inverse() * toDevice_),
      boxToOwn_(toOwn_) {
  const KxGePoint3d end = toOwn_ * kxdbUcs2Wcs(opposite);
  // Measured along the window's own first axis, which for typed corners is an axis of the plane
  // and not of the screen. Corners with the same x don't open to the right.
  opensToTheRight_ = end.x > 0;
  bounds_ = aroundAtAnyDepth({{}, end});
}

PickWindow::PickWindow(const KxGePoint3d& corner, const KxGePoint3d& opposite)
    : PickWindow(
          currentView(),
          [&] {
            const KxGeMatrix3d toDevice = currentView().worldToDeviceMatrix();
            const KxGePoint3d start = toDevice * kxdbUcs2Wcs(corner);
            return ownToDevice(Box({start, toDevice * kxdbUcs2Wcs(opposite)}), start);
          }(),
          opposite) {}

// Tries the three planes in turn and takes the first that holds both corners and shows its face.
// For (0,0,0) and (4,0,0) both the xy and the xz plane fit: seen from above xy is taken, seen from
// the front xy is just an edge and xz is taken instead.
PickWindow PickWindow::justGiven(const KxGePoint3d& corner, const KxGePoint3d& opposite) {
  if (Host::current().prompts.lastInput == kPickedPoint) return {corner, opposite};
  const KxGeVector3d x = kxdbUcs2Wcs(KxGeVector3d::kXAxis), y = kxdbUcs2Wcs(KxGeVector3d::kYAxis),
                     z = kxdbUcs2Wcs(KxGeVector3d::kZAxis);
  const struct {
    KxGeVector3d x, y, up;
    double apart;
  } planes[] = {
      {x, y, z, opposite.z - corner.z}, {x, z, y, opposite.y - corner.y}, {y, z, x, opposite.x - corner.x}};
  const KxGsView& view = currentView();
  const KxGePoint3d start = kxdbUcs2Wcs(corner);
  const double unit = unitFor((opposite - corner).length(), start);
  PickWindow onScreen(corner, opposite);
  for (const auto& plane : planes) {
    if (std::abs(plane.apart) > kBorder * unit) continue;
    const KxGeMatrix3d toDevice =
        ownToDevice(view.worldToDeviceMatrix(), start, plane.x * unit, plane.y * unit);
    if (!showsEdgeOnly(toDevice)) return {view, toDevice, opposite};
    // Unlike the matrix above this one needs a real third axis, since depth across the plane is
    // measured with it.
    const KxGeMatrix3d toWorld =
        KxGeMatrix3d::alignment(start, plane.x * unit, plane.y * unit, plane.up * unit);
    // The first plane seen on edge is kept, but a later one that shows its face still replaces the
    // whole window. Corners that share no plane leave a plain window on the screen.
    if (!onScreen.rectangle_) onScreen.rectangle_.emplace(toWorld, kxdbUcs2Wcs(opposite));
  }
  return onScreen;
}

bool PickWindow::contains(const KxGePoint3d& world) const {
  // The camera is asked first, since a point behind it would be mirrored onto the screen and might
  // seem to lie inside.
  return isBeforeCamera(toDevice_, world) && bounds_.contains(Box({toOwn_ * world})) &&
         (!rectangle_ || rectangle_->contains(world));
}

// By its box alone.
bool PickWindow::surelyContains(KxDbObjectId id) const {
  const EntityBox& box = EntityBoxes::of(id);
  // A false answer means undecided, not outside. Boxes can't settle it in perspective, with a
  // rectangle in space or where a viewport cuts. Going through the blocks comes last, as it costs
  // the most.
  return !view_.isPerspective() && !rectangle_ && !box.isEmpty() && !isCutInWork(*id.database()) &&
         bounds_.contains(boxToOwn_(box)) && showsAnything(id);
}

bool PickWindow::containsAllOf(KxDbObjectId id) const {
  if (surelyContains(id)) return true;
  const auto isOutside = [&](const KxGePoint3d& point) {
    return !bounds_.contains(Box({toOwn_ * point})) || (rectangle_ && !rectangle_->contains(point));
  };
  const BoxTest mayReachOut = [&](const EntityBox& box) { return !bounds_.contains(boxToOwn_(box)); };
  bool isAnySeen = false;
  // Pieces whose box lies inside needn't be drawn, for they can't reach out. In perspective or
  // with a rectangle the box proves nothing, so the test is left empty and every piece is looked
  // at.
  const bool reachesOut = isAnyPiece(
      id, view_, view_.isPerspective() || rectangle_ ? BoxTest() : mayReachOut, [&](const Picture& piece) {
        isAnySeen = isAnySeen || isSeenInWork(*id.database(), piece);
        return piece.reachesBehind() ||
               std::any_of(piece.elements().begin(), piece.elements().end(),
                           [&](const Picture::Element& element) {
                             return std::any_of(element.points.begin(), element.points.end(), isOutside);
                           });
      });
  // Pieces that were skipped haven't told whether they are seen, so isSeen asks again without a
  // box test. An entity of which nothing is seen isn't contained, though nothing of it reaches
  // out.
  return !reachesOut && (isAnySeen || isSeen(id));
}

bool PickWindow::containsSomeOf(KxDbObjectId id) const {
  if (surelyContains(id)) return true;
  const auto isSomeInside = [&](Picture& piece) {
    // Cutting changes the piece, and what is left of it lies inside; that must also be seen.
    piece.cutAlong(cornersOf(bounds_), toOwn_);
    return isSeenInWork(*id.database(), piece);
  };
  return isAnyPiece(id, view_, nearTo(view_, boxToOwn_, bounds_), [&](Picture& piece) {
    if (!rectangle_) return isSomeInside(piece);
    Picture part = rectangle_->part(view_, piece);
    return isSomeInside(part);
  });
}

bool PickWindow::isInView(KxDbObjectId id) const { return !isCutInWork(*id.database()) || isSeen(id); }

// Of what it shows, anything at all.
bool PickWindow::isSeen(KxDbObjectId id) const {
  return isAnyPiece(id, view_, {}, [&](const Picture& piece) { return isSeenInWork(*id.database(), piece); });
}

std::vector<KxDbObjectId> PickWindow::entitiesNear(const KxDbDatabase& drawing) const {
  return entitiesWhere(drawing, nearTo(view_, boxToOwn_, bounds_));
}

std::vector<KxDbObjectId> PickWindow::entitiesInside(const KxDbDatabase& drawing) const {
  // Boxes that touch are enough to start from, since whatever lies inside touches as well. The
  // order of the entities is kept.
  std::vector<KxDbObjectId> inside = entitiesNear(drawing);
  std::erase_if(inside, [&](KxDbObjectId id) { return !containsAllOf(id); });
  return inside;
}

std::vector<KxDbObjectId> PickWindow::entitiesTouched(const KxDbDatabase& drawing) const {
  std::vector<KxDbObjectId> touched = entitiesNear(drawing);
  std::erase_if(touched, [&](KxDbObjectId id) { return !containsSomeOf(id); });
  return touched;
}

std::vector<KxDbObjectId> entitiesAcross(const KxDbDatabase& drawing,
                                         const std::vector<KxGePoint3d>& polygon) {
  // Must come before the first corner is used as origin.
  if (polygon.empty()) return {};
  const KxGsView& view = currentView();
  const KxGeMatrix3d toDevice = view.worldToDeviceMatrix();
  std::vector<KxGePoint3d> corners;
  for (const KxGePoint3d& corner : polygon) corners.push_back(toDevice * kxdbUcs2Wcs(corner));
  const KxGeMatrix3d fromDevice = ownToDevice(Box(corners), corners.front()).inverse();
  for (KxGePoint3d& corner : corners) corner = fromDevice * corner;
  const KxGeMatrix3d toOwn = fromDevice * toDevice;
  const BoxTransform boxToOwn(toOwn);
  const Box bounds = aroundAtAnyDepth(corners);
  std::vector<KxDbObjectId> across = entitiesWhere(drawing, nearTo(view, boxToOwn, bounds));
  // The box around the polygon is a rough test, and the cut along its real corners decides. A line
  // in the notch of an L-shaped polygon passes the first and is cut to nothing by the second.
  std::erase_if(across, [&](KxDbObjectId id) {
    return !isAnyPiece(id, view, nearTo(view, boxToOwn, bounds), [&](Picture& piece) {
      piece.cutAlong(corners, toOwn);
      return !piece.elements().empty();
    });
  });
  return across;
}
