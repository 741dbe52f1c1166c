#include <algorithm>

#include "host/kxdb/drawings.h"
#include "kxdb/database.h"
#include "kxdb/object.h"
#include "kxdb/registered_application.h"

namespace {

KxDbObjectId applicationId(const KxDbDatabase& drawing, const wchar_t* name) {
  KxDbObjectId id;
  const KxDbObjectPointer<KxDbRegAppTable> applications(drawing.symbolTableId(KxDbRegAppTable::desc()),
                                                        KxDb::kForWrite);
  if (!applications || applications->getIdAt(name, id) == Kstx::eOk) return id;
  const KxDbObjectPointer<KxDbRegAppTableRecord> record(new KxDbRegAppTableRecord);
  record->setName(name);
  return applications->add(record.get()) == Kstx::eOk ? record->objectId() : KxDbObjectId();
}

}  // namespace

const KxArray<KxDbXDataItem>* KxDbObject::xData(const wchar_t* application) const {
  for (const KxDbXData& data : extendedData_) {
    const auto* record = liveObject<KxDbRegAppTableRecord>(data.application);
    if (record && record->getName().compareNoCase(application) == 0) return &data.items;
  }
  return nullptr;
}

Kstx::ErrorStatus KxDbObject::setXData(const wchar_t* application, const KxArray<KxDbXDataItem>& items) {
  const KxDbObjectId id = database() ? applicationId(*database(), application) : KxDbObjectId();
  if (id.isNull()) return Kstx::eNotInDatabase;
  KxArray<KxDbXData> all = extendedData_;
  const auto present =
      std::find_if(all.begin(), all.end(), [&](const auto& data) { return data.application == id; });
  if (present == all.end())
    all.append({id, items});
  else
    present->items = items;
  return change(extendedData_, all);
}
