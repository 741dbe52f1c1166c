#pragma once

#include <algorithm>

#include "kxdb/object_id.h"

// Of entries by rising handles, the one with this handle, or null. Most handles follow the one before, so
// that the first guess is right.
template <typename Entries>
auto* findRising(Entries& entries, KxDbHandle handle) {
  using Entry = decltype(entries.data());
  if (entries.empty() || handle < entries.front().handle) return Entry();
  const Entry first = entries.data(),
              furthest = first + std::min<KxDbHandle>(handle - first->handle, entries.size() - 1);
  if (furthest->handle == handle) return furthest;
  const Entry found = std::lower_bound(
      first, furthest, handle, [](const auto& entry, KxDbHandle wanted) { return entry.handle < wanted; });
  return found->handle == handle ? found : Entry();
}
