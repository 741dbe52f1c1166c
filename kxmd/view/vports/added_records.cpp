/*
 * Adds viewport records to a drawing's viewport table and notes their ids, so that the destructor
 * can erase them again unless keep has handed the ids over.
 */
#include "view/vports/added_records.h"

#include <utility>

#include "kxdb/database.h"

AddedRecords::AddedRecords(const KxDbDatabase* database)
    : table_(database ? database->symbolTableId(KxDbViewportTable::desc()) : KxDbObjectId(),
             KxDb::kForWrite) {}

AddedRecords::~AddedRecords() { eraseRecords(ids_); }

bool AddedRecords::add(KxDbObjectPointer<KxDbViewportTableRecord>& record, const KxString& name) {
  const bool isAdded =
      table_ && record && record->setName(name) == Kstx::eOk && table_->add(record.get()) == Kstx::eOk;
  if (isAdded) ids_.append(record->objectId());
  record.close();
  return isAdded;
}

KxArray<KxDbObjectId> AddedRecords::keep() {
  table_.close();
  // The exchange leaves an empty list behind, so the destructor finds nothing to erase.
  return std::exchange(ids_, KxArray<KxDbObjectId>());
}

void eraseRecords(const KxArray<KxDbObjectId>& ids, KxDbObjectId except) {
  for (const KxDbObjectId& id : ids) {
    // A null id opens nothing, which is how the excepted record is passed over.
    const KxDbObjectPointer<KxDbViewportTableRecord> record(id == except ? KxDbObjectId() : id,
                                                            KxDb::kForWrite);
    if (record) record->erase();
  }
}
