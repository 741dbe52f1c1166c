/*
 * Keeps objects in a vector for their order and their numbers in a hash set for quick lookup.
 * Removing touches only the hash set and marks the vector as outdated; the vector catches up
 * before it is read or added to.
 */
#pragma once

#include <unordered_set>
#include <vector>

#include "kxdb/object_id.h"

// Objects in the order in which they were added, each once.
class ObjectSet {
 public:
  ObjectSet() = default;
  explicit ObjectSet(const std::vector<KxDbObjectId>& ids) {
    ids_.reserve(ids.size());
    numbers_.reserve(ids.size());
    for (const KxDbObjectId id : ids) add(id);
  }

  void add(KxDbObjectId id) {
    // Must come first: if a removed object were added again, its old entry would count as
    // contained once more and the object would stand in the vector twice.
    dropRemoved();
    if (numbers_.insert(id.number()).second) ids_.push_back(id);
  }
  bool contains(KxDbObjectId id) const { return numbers_.contains(id.number()); }
  // Doesn't walk the whole set.
  bool remove(KxDbObjectId id) {
    const bool isRemoved = numbers_.erase(id.number()) > 0;
    hasRemoved_ = hasRemoved_ || isRemoved;
    return isRemoved;
  }
  // Cleaning up here makes many removals cost one walk. Objects removed later still stand in the
  // returned vector until the next call of ids() or add().
  const std::vector<KxDbObjectId>& ids() const {
    dropRemoved();
    return ids_;
  }

 private:
  void dropRemoved() const {
    if (hasRemoved_) std::erase_if(ids_, [this](KxDbObjectId id) { return !contains(id); });
    hasRemoved_ = false;
  }

  // Mutable because the const ids() does the pending cleanup.
  mutable std::vector<KxDbObjectId> ids_;
  mutable bool hasRemoved_ = false;
  std::unordered_set<std::uint64_t> numbers_;
};
