#pragma once

#include <memory>
#include <vector>

// The parts of the text model, in order, each owned by the list it stands in.
template <typename Part>
class OwnedList {
 public:
  int count() const { return static_cast<int>(parts_.size()); }
  bool isEmpty() const { return parts_.empty(); }
  // Null outside the list.
  Part* at(int index) const { return index >= 0 && index < count() ? parts_[index].get() : nullptr; }
  Part* last() const { return at(count() - 1); }
  int find(const Part* part) const {
    for (int i = 0; i < count(); ++i)
      if (parts_[i].get() == part) return i;
    return -1;
  }

  // -1 appends. Outside the list nothing is inserted, and the answer is null.
  Part* insert(int index, std::unique_ptr<Part> part) {
    if (index < -1 || index > count()) return nullptr;
    return parts_.insert(index == -1 ? parts_.end() : parts_.begin() + index, std::move(part))->get();
  }
  Part* append(std::unique_ptr<Part> part) { return insert(-1, std::move(part)); }
  void remove(int first, int end) { parts_.erase(parts_.begin() + first, parts_.begin() + end); }
  void remove(int index) { remove(index, index + 1); }
  std::unique_ptr<Part> takeLast() {
    std::unique_ptr<Part> part = std::move(parts_.back());
    parts_.pop_back();
    return part;
  }
  void clear() { parts_.clear(); }

  // Takes over what the other list holds from an index on.
  void appendFrom(OwnedList& other, int first = 0) { insertFrom(count(), other, first); }
  void insertFrom(int index, OwnedList& other, int first = 0) {
    const auto begin = other.parts_.begin() + first;
    parts_.insert(parts_.begin() + index, std::make_move_iterator(begin),
                  std::make_move_iterator(other.parts_.end()));
    other.parts_.erase(begin, other.parts_.end());
  }

  auto begin() const { return parts_.begin(); }
  auto end() const { return parts_.end(); }

 private:
  std::vector<std::unique_ptr<Part>> parts_;
};
