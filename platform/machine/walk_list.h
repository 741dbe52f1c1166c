#pragma once

#include <algorithm>
#include <vector>

// A list of registered callbacks or observers that may change while it is walked: the walk sees no entry that
// was removed meanwhile, and none that was added.
template <typename T>
class WalkList {
 public:
  void add(const T& entry) { entries_.push_back(entry); }

  bool remove(const T& entry) {
    const auto found = std::find(entries_.begin(), entries_.end(), entry);
    if (found == entries_.end()) return false;
    entries_.erase(found);
    return true;
  }

  bool contains(const T& entry) const {
    return std::find(entries_.begin(), entries_.end(), entry) != entries_.end();
  }
  bool empty() const { return entries_.empty(); }
  std::size_t size() const { return entries_.size(); }

  template <typename Visit>
  void walk(Visit visit) const {
    walkUntil([&](const T& entry) {
      visit(entry);
      return false;
    });
  }

  // Stops at the first entry for which the visit answers true, and answers whether there was one.
  template <typename Visit>
  bool walkUntil(Visit visit) const {
    const std::vector<T> copy = entries_;
    for (const T& entry : copy)
      if (contains(entry) && visit(entry)) return true;
    return false;
  }

 private:
  std::vector<T> entries_;
};
