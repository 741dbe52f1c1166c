/*
 * Lets object ids be kept in a hash set, spread by their number.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <unordered_set>

#include "kxdb/object_id.h"

struct HashId {
  std::size_t operator()(KxDbObjectId id) const { return std::hash<std::uint64_t>()(id.number()); }
};
using IdSet = std::unordered_set<KxDbObjectId, HashId>;
