#include "host/kxdb/name_index.h"

#include <algorithm>

#include "strings/composed.h"

void NameIndex::add(std::wstring_view name, KxDbObjectId id) {
  remove(name, id);
  entries_.emplace(text::composed(name), Entry{std::wstring(name), id});
}

void NameIndex::remove(std::wstring_view name, KxDbObjectId id) {
  const auto [first, last] = entries_.equal_range(text::composed(name));
  const auto gone = std::find_if(first, last, [&](const auto& entry) { return entry.second.id == id; });
  if (gone != last) entries_.erase(gone);
}

KxDbObjectId NameIndex::find(std::wstring_view name) const {
  if (const KxDbObjectId spelt = findSpelt(name); !spelt.isNull()) return spelt;
  const auto [first, last] = entries_.equal_range(text::composed(name));
  const auto live = std::find_if(first, last, [](const auto& entry) { return !entry.second.id.isErased(); });
  return live == last ? KxDbObjectId() : live->second.id;
}

KxDbObjectId NameIndex::findSpelt(std::wstring_view name) const {
  const auto [first, last] = entries_.equal_range(text::composed(name));
  const auto live = std::find_if(first, last, [&](const auto& entry) {
    return !entry.second.id.isErased() && text::equalNoCase(entry.second.name, name);
  });
  return live == last ? KxDbObjectId() : live->second.id;
}
