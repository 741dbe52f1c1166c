#include <memory>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/kept_field_values.h"

namespace {

KxString valueIn(KxDbDatabase& drawing, const KxDbField& field) {
  return Host::current().fieldEvaluators.evaluate(field, &drawing).value.format();
}

// One that tells the time, say, goes on doing so.
bool staysTrue(const KxDbField& field, KxDbDatabase& source) {
  const KxString now = valueIn(*field.database(), field);
  if (now == field.getFieldCode(KxDbField::kEvaluatedText)) return true;
  const std::unique_ptr<KxDbField> free(field.clone());
  return field.evaluatorId() == L"AcVar" && free && now == valueIn(source, *free);
}

}  // namespace

// What formulas say may follow from fields that have become texts.
void kxdbKeepFieldValues(KxDbDatabase& made, KxDbDatabase& source) {
  for (bool hasChanged = true; hasChanged;) {
    KxArray<KxDbObjectId> changing;
    for (const auto& [handle, id] : made.state().objects) {
      const auto* field = liveObject<KxDbField>(id);
      if (field && !field->evaluatorId().isEmpty() && !staysTrue(*field, source)) changing.append(id);
    }
    for (const KxDbObjectId& id : changing) {
      const KxDbObjectPointer<KxDbField> field(id, KxDb::kForWrite);
      if (field)
        field->setFieldCode(field->getFieldCode(KxDbField::kEvaluatedText),
                            KxDbField::kFieldCode | KxDbField::kTextField);
    }
    hasChanged = !changing.isEmpty();
  }
}
