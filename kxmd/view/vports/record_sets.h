#pragma once

#include <vector>

#include "kxbase/array.h"
#include "kxdb/view_records.h"

using ViewportRecordPointer = KxDbObjectPointer<KxDbViewportTableRecord>;

// Viewport records that come into a drawing together or not at all.
class AddedRecords {
 public:
  explicit AddedRecords(const KxDbDatabase* database);
  ~AddedRecords();
  AddedRecords(const AddedRecords&) = delete;
  AddedRecords& operator=(const AddedRecords&) = delete;

  // Takes the record over and closes it. False when the drawing refuses the name or the record.
  bool add(ViewportRecordPointer& record, const KxString& name);
  // Without this they are gone at the end.
  KxArray<KxDbObjectId> keep();

 private:
  KxDbObjectPointer<KxDbViewportTable> table_;
  KxArray<KxDbObjectId> ids_;
};

// Viewport records that change together or not at all: they are open for writing, or none is.
class ChangedRecords {
 public:
  // Without the excepted one.
  explicit ChangedRecords(const KxArray<KxDbObjectId>& ids, KxDbObjectId except = {});

  bool areOpen() const { return areOpen_; }
  // Also closes them.
  void erase();
  void setName(const KxString& name);

 private:
  std::vector<ViewportRecordPointer> records_;
  bool areOpen_ = true;
};
