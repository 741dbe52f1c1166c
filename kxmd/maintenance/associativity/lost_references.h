#pragma once

#include <vector>

#include "maintenance/associativity/point_refs.h"

// What dimensions lost when their geometry was erased last. It comes back with the geometry.
class LostReferences {
 public:
  void clear() { lost_.clear(); }
  // To be called while the association still has them.
  void note(const KxDbDimAssoc& association, KxDbObjectId erased);
  // Answers the associations that follow again. Points that were moved meanwhile stay free.
  KxArray<KxDbObjectId> restore();

 private:
  struct Lost {
    KxDbObjectId dimension;
    int point;
    KxDbOsnapPointRef reference;
    KxGePoint3d place;
  };
  std::vector<Lost> lost_;
};
