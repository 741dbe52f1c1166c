#pragma once

#include "kxbase/array.h"
#include "kxdb/view_records.h"

// Viewport records that come into a drawing together or not at all.
class AddedRecords {
 public:
  explicit AddedRecords(const KxDbDatabase* database);
  ~AddedRecords();
  AddedRecords(const AddedRecords&) = delete;
  AddedRecords& operator=(const AddedRecords&) = delete;

  // Takes the record over and closes it. False when the drawing refuses the name or the record.
  bool add(KxDbObjectPointer<KxDbViewportTableRecord>& record, const KxString& name);
  // Without this they are gone at the end.
  KxArray<KxDbObjectId> keep();

 private:
  KxDbObjectPointer<KxDbViewportTable> table_;
  KxArray<KxDbObjectId> ids_;
};

// Those that can't be opened stay.
void eraseRecords(const KxArray<KxDbObjectId>& ids, KxDbObjectId except = {});
