#pragma once

#include <map>
#include <vector>

#include "host/kxdb/file/object_record.h"
#include "kxbase/array.h"

// What objects of a block that are edited elsewhere follow outside of the edit: a hatch its outlines, a
// dimension what it measures. That doesn't come along. Who comes back as he was follows it again.
class OutsideRelations {
 public:
  // Before the objects change.
  explicit OutsideRelations(const std::vector<KxDbObjectId>& edited);
  void restore() const;

 private:
  struct Following {
    ObjectRecord before;
    KxArray<KxDbObjectId> outlines;  // of a hatch
    KxDbObjectId association;        // of a dimension
    ObjectRecord associated, dictionary;
  };
  static void followAgain(KxDbObjectId id, const Following& following);

  std::map<KxDbObjectId, Following> following_;
};
