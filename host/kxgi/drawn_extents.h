#pragma once

#include <limits>
#include <vector>

#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

// The smallest box around some points.
struct Box {
  static constexpr double kNone = std::numeric_limits<double>::infinity();
  KxGePoint3d least{kNone, kNone, kNone};
  KxGePoint3d most{-kNone, -kNone, -kNone};

  Box() = default;
  explicit Box(const std::vector<KxGePoint3d>& points);
  void add(const KxGePoint3d& point);
  bool isEmpty() const { return least.x > most.x; }
};

// How far the drawn objects of a drawing reach. It is kept, since finding it takes drawing them all.
class DrawnExtents {
 public:
  // Of a block's objects, along the axes of a view that looks at them without perspective.
  Box of(KxDbObjectId space, const KxGeMatrix3d& worldToAxes);
  // Something that can be seen has changed.
  void forget() { known_.clear(); }

 private:
  struct Known {
    KxDbObjectId space;
    KxGeMatrix3d worldToAxes;
    Box box;
  };
  std::vector<Known> known_;
};
