#pragma once

#include "host/kxdb/id_set.h"

class KxDbObject;

// Hatches that are known to fill all their outlines as these lie now. When one of these changes, such a hatch
// needn't look at the others.
class FilledHatches {
 public:
  bool contains(KxDbObjectId hatch) const { return known_.contains(hatch); }
  void add(KxDbObjectId hatch) { known_.insert(hatch); }
  void forget(KxDbObjectId hatch) { known_.erase(hatch); }
  // To be called before an object goes, comes back or becomes another one, of which hatches aren't told.
  void forgetFollowersOf(const KxDbObject& object);

 private:
  IdSet known_;
};
