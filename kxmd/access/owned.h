#pragma once

#include <memory>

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
  ~SelectionSet() {
    if (!name.isNull()) kxedSSFree(name);
  }
  SelectionSet(const SelectionSet&) = delete;
  SelectionSet& operator=(const SelectionSet&) = delete;

  KxGdsName name;
};
