#pragma once

#include <memory>
#include <utility>

#include "kxbase/resbuf_list.h"
#include "kxcore/selection_sets.h"

struct ReleaseResultBuffers {
  void operator()(KxResBuf* chain) const { kxutRelRb(chain); }
};
using ResultBuffers = std::unique_ptr<KxResBuf, ReleaseResultBuffers>;

// A selection set that is freed at its end.
class SelectionSet {
 public:
  SelectionSet() = default;
  explicit SelectionSet(const KxGdsName& owned) : name(owned) {}
  SelectionSet(SelectionSet&& other) noexcept : name(std::exchange(other.name, {})) {}
  SelectionSet& operator=(SelectionSet&& other) noexcept {
    std::swap(name, other.name);
    return *this;
  }
  ~SelectionSet() {
    if (!name.isNull()) kxedSSFree(name);
  }

  KxGdsName name;
};
