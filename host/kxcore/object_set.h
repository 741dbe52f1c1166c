#pragma once

#include <unordered_set>
#include <vector>

#include "kxdb/object_id.h"

// Objects in the order in which they were added, each once.
class ObjectSet {
 public:
  ObjectSet() = default;
  explicit ObjectSet(const std::vector<KxDbObjectId>& ids) {
    for (const KxDbObjectId id : ids) add(id);
  }

  void add(KxDbObjectId id) {
    if (numbers_.insert(id.number()).second) ids_.push_back(id);
  }
  bool contains(KxDbObjectId id) const { return numbers_.contains(id.number()); }
  const std::vector<KxDbObjectId>& ids() const { return ids_; }

 private:
  std::vector<KxDbObjectId> ids_;
  std::unordered_set<std::uint64_t> numbers_;
};
