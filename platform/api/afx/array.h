/*
 * Passes its calls on to a std::vector, which holds copies of the items.
 */
#pragma once

#include <vector>

#include "afx/string.h"

// The class library's growable array.
template <typename T>
class CArray {
 public:
  int GetSize() const { return static_cast<int>(items_.size()); }
  const T* GetData() const { return items_.data(); }
  void Add(const T& item) { items_.push_back(item); }
  // The range must not lie in this array, as with its own GetData(), because growing may move the
  // items being read.
  void Append(const T* items, std::size_t count) { items_.insert(items_.end(), items, items + count); }
  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }

 private:
  std::vector<T> items_;
};
using CStringArray = CArray<CString>;
