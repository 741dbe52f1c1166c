#include "host/kxdb/name_index.h"

#include <algorithm>

void NameIndex::add(std::wstring_view name, KxDbObjectId id) {
  remove(name, id);
  ids_.emplace(name, id);
}

void NameIndex::remove(std::wstring_view name, KxDbObjectId id) {
  const auto [first, last] = ids_.equal_range(name);
  const auto gone = std::find_if(first, last, [&](const auto& entry) { return entry.second == id; });
  if (gone != last) ids_.erase(gone);
}

KxDbObjectId NameIndex::find(std::wstring_view name) const {
  const auto [first, last] = ids_.equal_range(name);
  const auto live = std::find_if(first, last, [](const auto& entry) { return !entry.second.isErased(); });
  return live == last ? KxDbObjectId() : live->second;
}
