/*
 * Reads and writes what is known about a drawing as a whole, in two objects that hang on its
 * header. The summary comes from the user's properties, but its last saver from the saving record,
 * and its hyperlink base may come from an old named variable. SavingStamp writes the saving record
 * when it is made and restores the earlier values when it ends, unless keep() was called before.
 */
#include "host/kxdb/drawing_properties.h"

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/header.h"
#include "kxdb/database.h"
#include "kxdb/open.h"

static auto membersOf(const KxDbCustomProperty*) {
  return std::tuple(&KxDbCustomProperty::name, &KxDbCustomProperty::value);
}
static auto membersOf(const KxDbSummaryInfo*) {
  using Info = KxDbSummaryInfo;
  // The last saver isn't among these members, as the saving record holds it.
  return std::tuple(&Info::title, &Info::subject, &Info::author, &Info::keywords, &Info::comments,
                    &Info::hyperlinkBase, &Info::custom);
}

KXDB_DEFINE(KxDbDrawingProperties, KxDbObject, L"DRAWINGPROPERTIES", KXDB_DRAWING_PROPERTIES_MEMBERS)
KXDB_DEFINE(KxDbSavingRecord, KxDbObject, L"SAVINGRECORD", KXDB_SAVING_RECORD_MEMBERS)

template <typename Part>
static const Part* partOf(const KxDbDatabase& drawing) {
  return liveObject<Part>(headerOf(drawing).part(Part::desc()));
}

const KxDbSavingRecord* savingRecordOf(const KxDbDatabase& drawing) {
  return partOf<KxDbSavingRecord>(drawing);
}

// Older drawings may have a hyperlink base of their own among their variables.
static const KxDbNamedVariable* oldHyperlinkBase(const KxDbDatabase& drawing) {
  for (const KxDbNamedVariable& variable : headerOf(drawing).namedVariables())
    if (variable.name == L"HYPERLINKBASE" && !variable.text.isEmpty()) return &variable;
  return nullptr;
}

Kstx::ErrorStatus kxdbGetSummaryInfo(const KxDbDatabase* database, KxDbSummaryInfo& info) {
  if (!database) return Kstx::eNoDatabase;
  const auto* properties = partOf<KxDbDrawingProperties>(*database);
  const auto* record = savingRecordOf(*database);
  info = properties ? properties->summary() : KxDbSummaryInfo();
  info.lastSavedBy = record ? record->lastSavedBy() : KxString();
  // The old variable counts only while the properties have no base themselves.
  if (const KxDbNamedVariable* old = oldHyperlinkBase(*database); old && info.hyperlinkBase.isEmpty())
    info.hyperlinkBase = old->text;
  return Kstx::eOk;
}

Kstx::ErrorStatus kxdbPutSummaryInfo(KxDbDatabase* database, const KxDbSummaryInfo& info) {
  if (!database) return Kstx::eNoDatabase;
  // The old variable is emptied first. Otherwise a base that the user has cleared would come back
  // from it at the next reading.
  if (const KxDbNamedVariable* old = oldHyperlinkBase(*database)) {
    const KxDbNamedVariable none{old->name};
    setNamedVariable(*database, none);
  }
  const auto properties = openHeaderPart(*database, KxDbDrawingProperties::desc());
  return properties ? static_cast<KxDbDrawingProperties&>(*properties).setSummary(info) : properties.status();
}

SavingStamp::SavingStamp(KxDbDatabase& drawing) : drawing_(drawing) {
  // Without a record the earlier values stay 0 and empty.
  if (const KxDbSavingRecord* record = savingRecordOf(drawing)) {
    lastSaved_ = record->lastSaved();
    lastSavedBy_ = record->lastSavedBy();
  }
  write(KxDbImpDate(KxDbImpDate::kLocalTime).packedValue(), Host::current().loginName);
}

SavingStamp::~SavingStamp() {
  if (!isKept_) write(lastSaved_, lastSavedBy_);
}

void SavingStamp::write(std::int64_t lastSaved, const KxString& lastSavedBy) {
  // Declared before the opened part, this outlives it, so that the part is closed while changes
  // still go unnoticed.
  const UnnoticedChange quiet(drawing_);
  // Has to be asked before the part is opened, since a record may be found afterwards in any case.
  // The date of creation is thus set only with the first record.
  const bool isFirst = !savingRecordOf(drawing_);
  const auto part = openHeaderPart(drawing_, KxDbSavingRecord::desc());
  if (!part) return;
  auto& record = static_cast<KxDbSavingRecord&>(*part);
  if (isFirst) record.setCreated(drawing_.state().created);
  record.setLastSaved(lastSaved);
  record.setLastSavedBy(lastSavedBy);
}
