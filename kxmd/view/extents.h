#pragma once

#include "kxbase/array.h"
#include "kxdb/header_variables.h"

// A box in world coordinates, empty until it holds a point.
struct Extents {
  KxGePoint3d least = kKxDbNoExtmin;
  KxGePoint3d most = kKxDbNoExtmax;

  bool isEmpty() const { return most.x < least.x || most.y < least.y || most.z < least.z; }
  void add(const KxGePoint3d& point);
};

// Of all that the objects draw, whether it can be seen or not.
Extents extentsOf(const KxArray<KxDbObjectId>& objects);
