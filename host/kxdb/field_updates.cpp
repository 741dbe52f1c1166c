#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/text_field.h"

namespace {

// Leaves a field alone that still says the same, so that looking doesn't change the drawing.
void update(KxDbObjectId id, int occasion) {
  const auto* field = liveObject<KxDbField>(id);
  if (!field) return;
  for (const KxDbObjectId& child : field->childIds()) update(child, occasion);
  if (!(field->evaluationOption() & occasion)) return;
  const KxValue value = Host::current().fieldEvaluators.evaluate(*field).value;
  if (field->getFieldCode(KxDbField::kEvaluatedText) == value.format()) return;
  const KxDbObjectPointer<KxDbField> open(id, KxDb::kForWrite);
  if (open) open->evaluate();
}

}  // namespace

Kstx::ErrorStatus vrdbEvaluateFields(KxDbDatabase* database, int occasion, bool) {
  if (!database) return Kstx::eNoDatabase;
  for (const auto& [handle, id] : database->state().objects) {
    const auto* object = liveObject<KxDbObject>(id);
    const KxDbField* text = object ? textFieldOf(*object) : nullptr;
    if (!text) continue;
    for (const KxDbObjectId& field : text->childIds()) update(field, occasion);
  }
  return Kstx::eOk;
}
