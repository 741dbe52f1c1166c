#pragma once

#include <vector>

#include "host/kxgi/entity_boxes.h"

// How far the drawn objects of a drawing reach. It is kept, since finding it takes looking at them all.
class DrawnExtents {
 public:
  // Of a block's objects that can be seen now, along the axes of a view without perspective.
  Box of(KxDbObjectId space, const KxGeMatrix3d& worldToAxes);
  // Something that can be seen has changed.
  void forget() { known_.clear(); }

  EntityBoxes entities;

 private:
  struct Known {
    KxDbObjectId space, viewedThrough;
    KxGeMatrix3d worldToAxes;
    Box box;
  };
  std::vector<Known> known_;
};
