#pragma once

#include <cstdint>

#include "kxdb/object.h"
#include "kxdb/summary_info.h"

#define KXDB_DRAWING_PROPERTIES_MEMBERS(F, OWN) F(KxDbSummaryInfo, summary, setSummary, {})

// What users say about a drawing.
class KxDbDrawingProperties : public KxDbObject {
  KXRX_DECLARE(KxDbDrawingProperties)
  KXDB_MEMBERS(KXDB_DRAWING_PROPERTIES_MEMBERS)
};

#define KXDB_SAVING_RECORD_MEMBERS(F, OWN)     \
  F(std::int64_t, created, setCreated, 0)      \
  F(std::int64_t, lastSaved, setLastSaved, 0)  \
  F(KxString, lastSavedBy, setLastSavedBy, {}) \
  F(KxString, folder, setFolder, {})

// When a drawing was made and saved, as packed dates in local time; 0 when nobody knows. The folder is that
// of the file, in earlier drawings. No step of the history changes them.
class KxDbSavingRecord : public KxDbObject {
  KXRX_DECLARE(KxDbSavingRecord)
  KXDB_MEMBERS(KXDB_SAVING_RECORD_MEMBERS)
};

// None for a drawing that was never saved.
const KxDbSavingRecord* savingRecordOf(const KxDbDatabase& drawing);

// Notes in a drawing who saves it now; takes that back when the saving fails.
class SavingStamp {
 public:
  explicit SavingStamp(KxDbDatabase& drawing);
  ~SavingStamp();
  SavingStamp(const SavingStamp&) = delete;
  SavingStamp& operator=(const SavingStamp&) = delete;

  void keep() { isKept_ = true; }

 private:
  void write(std::int64_t lastSaved, const KxString& lastSavedBy);

  KxDbDatabase& drawing_;
  std::int64_t lastSaved_ = 0;
  KxString lastSavedBy_;
  bool isKept_ = false;
};
