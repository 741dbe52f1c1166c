#pragma once

#include <map>
#include <utility>
#include <vector>

#include "kxdb/object_id.h"

// Gives objects the handles of those whose place they take, for other drawings know them by these. Unless
// they are to stay, it changes them back, which is to happen while all of the objects are still there.
class SuccessorHandles {
 public:
  explicit SuccessorHandles(const std::map<KxDbObjectId, KxDbObjectId>& successors);
  ~SuccessorHandles();
  SuccessorHandles(const SuccessorHandles&) = delete;
  SuccessorHandles& operator=(const SuccessorHandles&) = delete;

  void stay() { exchanged_.clear(); }

 private:
  std::vector<std::pair<KxDbObjectId, KxDbObjectId>> exchanged_;
};
