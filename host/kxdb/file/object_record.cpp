/*
 * Turns an object into a flat list of values and back by letting it file its members through a
 * RecordFiler over that list.
 */
#include "host/kxdb/file/object_record.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/file/record_filer.h"

ObjectRecord::ObjectRecord(const KxDbObject& object) {
  constexpr std::size_t kUsual = 32;
  values.reserve(kUsual);
  RecordFiler filer(values);
  ObjectAccess::write(object, filer);
}

Kstx::ErrorStatus ObjectRecord::writeTo(KxDbObject& object) const {
  RecordFiler filer(values);
  ObjectAccess::read(object, filer);
  // Misfits show up only here, when some members may already be set.
  return filer.filerStatus();
}

void ObjectRecord::translate(const std::function<KxDbObjectId(const StoredId&)>& change) {
  for (StoredValue& value : values)
    if (auto* id = std::get_if<StoredId>(&value)) id->id = change(*id);
}
