/*
 * Keeps one map for the whole program from places in memory to fields, so that a number is looked
 * up and never used as a pointer itself.
 */
#include "host/kxdb/fields/living_fields.h"

#include <unordered_map>

namespace {

std::unordered_map<std::uint64_t, const KxDbField*>& livingFields() {
  static std::unordered_map<std::uint64_t, const KxDbField*> fields;
  return fields;
}

std::uint64_t placeOf(const KxDbField& field) { return reinterpret_cast<std::uintptr_t>(&field); }

}  // namespace

void addLivingField(const KxDbField& field) { livingFields()[placeOf(field)] = &field; }
// Has to come before the field's memory is freed.
void removeLivingField(const KxDbField& field) { livingFields().erase(placeOf(field)); }

const KxDbField* livingField(std::uint64_t place) {
  const auto found = livingFields().find(place);
  return found == livingFields().end() ? nullptr : found->second;
}
