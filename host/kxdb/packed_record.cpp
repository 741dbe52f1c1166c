#include "host/kxdb/packed_record.h"

StoredValue PackedRecord::Run::operator[](std::uint64_t place) const {
  if (place == 0) return first;
  const auto& id = std::get<StoredId>(first);
  return StoredId{id.kind, KxDbObjectId(id.id.number() + place)};
}

PackedRecord::PackedRecord(const KxDbObject& object) {
  ObjectRecord members(object);
  for (StoredValue& value : members.values) {
    const bool continues = !runs_.empty() && std::holds_alternative<StoredId>(value) &&
                           std::holds_alternative<StoredId>(runs_.back().first) &&
                           value == runs_.back()[runs_.back().length];
    if (continues)
      ++runs_.back().length;
    else
      runs_.push_back({std::move(value)});
  }
  runs_.shrink_to_fit();
}

Kstx::ErrorStatus PackedRecord::writeTo(KxDbObject& object) const {
  ObjectRecord members;
  for (const Run& run : runs_)
    for (std::uint64_t place = 0; place < run.length; ++place) members.values.push_back(run[place]);
  return members.writeTo(object);
}
