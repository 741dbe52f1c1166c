#pragma once

#include <optional>
#include <vector>

#include "host/kxgi/entity_boxes.h"
#include "host/kxgi/picture.h"

class KxGsView;

// A rectangle in the current view that the user spans to choose what he sees there. Corners are given in his
// coordinate system.
class PickWindow {
 public:
  // Upright on the screen.
  PickWindow(const KxGePoint3d& corner, const KxGePoint3d& opposite);
  // As the user means the corners that he has just given: with the mouse he spans it on the screen. Who types
  // the second one has only the axes in which he types. So the sides go along them, however the view is
  // turned, where both corners lie in a plane of two of the axes. Where the view shows only the edge of that,
  // the window is what he sees between the corners, as far as it also lies between their coordinates.
  static PickWindow justGiven(const KxGePoint3d& corner, const KxGePoint3d& opposite);

  // Whether the second corner lies to the right of the first.
  bool opensToTheRight() const { return opensToTheRight_; }
  bool contains(const KxGePoint3d& world) const;

  // Of all that an entity shows. What a viewport cuts off isn't seen.
  bool containsAllOf(KxDbObjectId entity) const;
  bool containsSomeOf(KxDbObjectId entity) const;
  // Whether the user sees the entity at all, here or elsewhere.
  bool isInView(KxDbObjectId entity) const;
  // Those of an open drawing's current space.
  std::vector<KxDbObjectId> entitiesInside(const KxDbDatabase& drawing) const;
  std::vector<KxDbObjectId> entitiesTouched(const KxDbDatabase& drawing) const;

 private:
  // Its own coordinates start at the first corner.
  PickWindow(const KxGsView& view, const KxGeMatrix3d& ownToDevice, const KxGePoint3d& opposite);
  // A part of a plane, and nothing before or behind it, in coordinates of its own.
  struct Rectangle {
    Rectangle(const KxGeMatrix3d& toWorld, const KxGePoint3d& opposite);
    bool contains(const KxGePoint3d& world) const { return bounds.contains(Box({fromWorld * world})); }
    // What it holds of a picture.
    Picture part(const KxGsView& view, const Picture& whole) const;

    KxGeMatrix3d fromWorld;
    Box bounds;
  };
  std::vector<KxDbObjectId> entitiesNear(const KxDbDatabase& drawing) const;
  bool surelyContains(KxDbObjectId entity) const;
  bool isSeen(KxDbObjectId entity) const;

  const KxGsView& view_;
  const KxGeMatrix3d toDevice_, toOwn_;
  const BoxTransform boxToOwn_;
  bool opensToTheRight_;
  Box bounds_;
  std::optional<Rectangle> rectangle_;  // beyond which it doesn't reach in space either
};

// The entities of an open drawing's current space of which something is drawn inside a polygon, which is
// given in the user's coordinate system, however little of the screen that takes.
std::vector<KxDbObjectId> entitiesAcross(const KxDbDatabase& drawing,
                                         const std::vector<KxGePoint3d>& polygon);
