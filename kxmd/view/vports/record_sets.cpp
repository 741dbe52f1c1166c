/*
 * Two holders that let several viewport records change together. AddedRecords erases what it has
 * added unless keep is called, and ChangedRecords opens its records before anything is changed.
 */
#include "view/vports/record_sets.h"

#include <utility>

#include "kxdb/database.h"

AddedRecords::AddedRecords(const KxDbDatabase* database)
    : table_(database ? database->symbolTableId(KxDbViewportTable::desc()) : KxDbObjectId(),
             KxDb::kForWrite) {}

// Opens the records again by id, which is possible because add has closed them. After keep the
// list is empty.
AddedRecords::~AddedRecords() { ChangedRecords(ids_).erase(); }

bool AddedRecords::add(ViewportRecordPointer& record, const KxString& name) {
  const bool isAdded =
      table_ && record && record->setName(name) == Kstx::eOk && table_->add(record.get()) == Kstx::eOk;
  if (isAdded) ids_.append(record->objectId());
  record.close();
  return isAdded;
}

KxArray<KxDbObjectId> AddedRecords::keep() {
  table_.close();
  return std::exchange(ids_, KxArray<KxDbObjectId>());
}

ChangedRecords::ChangedRecords(const KxArray<KxDbObjectId>& ids, KxDbObjectId except) {
  for (const KxDbObjectId& id : ids) {
    if (id == except) continue;
    records_.emplace_back(id, KxDb::kForWrite);
    areOpen_ = areOpen_ && records_.back();
  }
  // One failure closes those already open, so erase and setName then have nothing to act on.
  if (!areOpen_) records_.clear();
}

void ChangedRecords::erase() {
  for (const ViewportRecordPointer& record : records_) record->erase();
  records_.clear();
}

void ChangedRecords::setName(const KxString& name) {
  for (const ViewportRecordPointer& record : records_) record->setName(name);
}
