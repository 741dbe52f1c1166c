#pragma once

#include <algorithm>
#include <utility>
#include <vector>

// The host's growable array. It grows by itself; the lengths given at construction are only hints.
template <typename T>
class KxArray {
 public:
  explicit KxArray(int /*physicalLength*/ = 0, int /*growLength*/ = 8) {}
  KxArray(std::initializer_list<T> items) : items_(items) {}

  int length() const { return static_cast<int>(items_.size()); }
  bool isEmpty() const { return items_.empty(); }

  T& operator[](int i) { return items_.at(static_cast<std::size_t>(i)); }
  const T& operator[](int i) const { return items_.at(static_cast<std::size_t>(i)); }
  const T* asArrayPtr() const { return items_.data(); }
  T& first() { return items_.at(0); }
  T& last() { return items_.at(items_.size() - 1); }
  const T& last() const { return items_.at(items_.size() - 1); }

  int append(const T& item) {
    items_.push_back(item);
    return length() - 1;
  }
  int append(T&& item) {
    items_.push_back(std::move(item));
    return length() - 1;
  }
  KxArray& append(const KxArray& more) {
    items_.insert(items_.end(), more.items_.begin(), more.items_.end());
    return *this;
  }
  KxArray& insertAt(int i, const T& item) {
    items_.insert(items_.begin() + std::clamp(i, 0, length()), item);
    return *this;
  }
  KxArray& removeAt(int i) {
    if (i >= 0 && i < length()) items_.erase(items_.begin() + i);
    return *this;
  }
  bool remove(const T& item) {
    const int i = find(item);
    removeAt(i);
    return i >= 0;
  }
  void removeAll() { items_.clear(); }

  int find(const T& item, int start = 0) const {
    const auto found = std::find(items_.begin() + std::clamp(start, 0, length()), items_.end(), item);
    return found == items_.end() ? -1 : static_cast<int>(found - items_.begin());
  }
  bool contains(const T& item) const { return find(item) >= 0; }

  auto begin() { return items_.begin(); }
  auto end() { return items_.end(); }
  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }
  auto rbegin() const { return items_.rbegin(); }
  auto rend() const { return items_.rend(); }

  friend bool operator==(const KxArray&, const KxArray&) = default;

 private:
  std::vector<T> items_;
};
