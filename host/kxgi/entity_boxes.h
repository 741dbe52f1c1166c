#pragma once

#include <cstdint>
#include <limits>
#include <tuple>
#include <unordered_map>
#include <vector>

#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class KxDbDatabase;
class KxDbObject;

// The smallest box around some points.
struct Box {
  static constexpr double kNone = std::numeric_limits<double>::infinity();
  KxGePoint3d least{kNone, kNone, kNone};
  KxGePoint3d most{-kNone, -kNone, -kNone};

  Box() = default;
  explicit Box(const std::vector<KxGePoint3d>& points);
  void add(const KxGePoint3d& point);
  bool isEmpty() const { return least.x > most.x; }
  bool contains(const Box& other) const;
};

// Brings boxes into other coordinates, where each is as small as its own corners allow.
class BoxTransform {
 public:
  explicit BoxTransform(const KxGeMatrix3d& transform);
  Box operator()(const Box& box) const;

 private:
  const KxGeMatrix3d transform_;
  const KxGeVector3d x_, y_, z_;  // how far a unit reaches, whatever its sense
};

// How far each entity of a drawing reaches where it lies. What would need drawing is found here.
class EntityBoxes {
 public:
  // Null for one that looks different in each view, or that can't be drawn now.
  const Box* find(KxDbObjectId entity);
  // To be called with every change of an object.
  void noteChange(const KxDbObject& object);

 private:
  using Surroundings = std::tuple<bool, KxDbObjectId, KxDbObjectId>;  // of the drawing, that texts depend on

  void dropWithOwners(KxDbObjectId id);

  std::unordered_map<std::uint64_t, Box> known_;  // by the numbers of the ids
  Surroundings surroundings_{};
};
