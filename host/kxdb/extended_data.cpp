/*
 * Reads and replaces the data that applications attach to an object, one entry for each
 * application. Entries refer to a record in the drawing's table of applications, not to a name, so
 * writing looks the name up and registers it if needed. Reading registers nothing.
 */
#include "host/kxdb/drawings.h"
#include "kxdb/database.h"
#include "kxdb/object.h"
#include "kxdb/registered_application.h"

namespace {

KxDbObjectId applicationId(const KxDbDatabase& drawing, const wchar_t* name) {
  KxDbObjectId id;
  // Open for writing from the start, because a name that is not found is added through the same
  // pointer. A table that cannot be opened gives a null id.
  const KxDbObjectPointer<KxDbRegAppTable> applications(drawing.symbolTableId(KxDbRegAppTable::desc()),
                                                        KxDb::kForWrite);
  if (!applications || applications->getIdAt(name, id) == Kstx::eOk) return id;
  const KxDbObjectPointer<KxDbRegAppTableRecord> record(new KxDbRegAppTableRecord);
  record->setName(name);
  return applications->add(record.get()) == Kstx::eOk ? record->objectId() : KxDbObjectId();
}

}  // namespace

// Names are compared without regard to case. The result points into the object's own list, so it
// must not be kept across setXData.
const KxArray<KxDbXDataItem>* KxDbObject::xData(const wchar_t* application) const {
  for (const KxDbXData& data : extendedData_) {
    const auto* record = liveObject<KxDbRegAppTableRecord>(data.application);
    if (record && record->getName().compareNoCase(application) == 0) return &data.items;
  }
  return nullptr;
}

Kstx::ErrorStatus KxDbObject::setXData(const wchar_t* application, const KxArray<KxDbXDataItem>& items) {
  if (!database()) return Kstx::eNotInDatabase;
  // Removing what is not there ends here, before the application would be registered for nothing.
  if (items.isEmpty() && !xData(application)) return Kstx::eOk;
  const KxDbObjectId id = applicationId(*database(), application);
  if (id.isNull()) return Kstx::eNotInDatabase;
  KxArray<KxDbXData> all;
  // The old entry is left out and the new one goes to the end. With empty items nothing is added,
  // which is how an entry is removed.
  for (const KxDbXData& data : extendedData_)
    if (data.application != id) all.append(data);
  if (!items.isEmpty()) all.append({id, items});
  return change(extendedData_, all);
}
