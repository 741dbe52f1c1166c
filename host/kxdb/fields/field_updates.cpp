/*
 * Brings fields up to date on request from outside, be it a whole drawing, a single field or the
 * cells of a table, by handing the work to the drawing's FieldResults.
 */
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/settings.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/table.h"

// What callers ask for at once. The host itself does the same at the end of each command.

Kstx::ErrorStatus vrdbEvaluateFields(KxDbDatabase* database, int occasion, bool all) {
  if (!database) return Kstx::eNoDatabase;
  // FIELDEVAL is a sum of occasions: 17 holds 1 and 16, so that opening and regenerating both
  // pass. On demand it isn't asked.
  if (occasion == kOnDemand || integerSetting(L"FIELDEVAL") & occasion)
    database->state().results.update(*database, occasion, true);
  if (occasion != kRegenerating) return Kstx::eOk;
  // Goes on into files within files, past those without a drawing.
  for (const auto& [name, file] : database->state().externalFiles)
    if (file->drawing()) vrdbEvaluateFields(file->drawing(), occasion, all);
  database->state().extents.forget();
  return Kstx::eOk;
}

void kxdbEvaluateFieldWidthSub(KxDbObjectId field) {
  if (KxDbDatabase* drawing = field.database()) drawing->state().results.renew(*drawing, {field});
}

void kxdbEvaluateTableFields(const KxDbTable& table) {
  std::vector<KxDbObjectId> fields;
  for (const KxDbTableCell& cell : table.cells())
    for (const KxDbCellContent& content : cell.contents)
      if (!content.field.isNull()) fields.push_back(content.field);
  if (KxDbDatabase* drawing = table.database()) drawing->state().results.renew(*drawing, fields);
}
