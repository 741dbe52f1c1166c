#include <algorithm>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/field_evaluators.h"
#include "host/kxdb/formula_fields.h"
#include "host/kxdb/object_fields.h"
#include "host/kxdb/text_field.h"
#include "kxdb/database.h"
#include "kxdb/table.h"

namespace {

// Formulas come after what they take up, and what shows the contents of a text after these.
enum Turn { kFirst, kFormulas, kContents };

Turn turnOf(KxDbObjectId id) {
  const auto* field = liveObject<KxDbField>(id);
  if (!field) return kFirst;
  Turn turn = !readsTexts(*field)                         ? kFirst
              : field->evaluatorId() == kFormulaEvaluator ? kFormulas
                                                          : kContents;
  for (const KxDbObjectId& child : field->childIds()) turn = std::max(turn, turnOf(child));
  return turn;
}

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

// The fields of its text, or of its cells.
KxArray<KxDbObjectId> fieldsOf(const KxDbObject& object) {
  KxArray<KxDbObjectId> fields;
  if (const KxDbField* text = textFieldOf(object)) fields = text->childIds();
  if (object.isKindOf(KxDbTable::desc()))
    for (const KxDbTableCell& cell : static_cast<const KxDbTable&>(object).cells())
      for (const KxDbCellContent& content : cell.contents) fields.append(content.field);
  return fields;
}

}  // namespace

Kstx::ErrorStatus vrdbEvaluateFields(KxDbDatabase* database, int occasion, bool) {
  if (!database) return Kstx::eNoDatabase;
  std::vector<KxDbObjectId> later[kContents + 1];
  for (const auto& [handle, id] : database->state().objects)
    if (const auto* object = liveObject<KxDbObject>(id))
      for (const KxDbObjectId& field : fieldsOf(*object)) {
        const Turn turn = turnOf(field);
        turn == kFirst ? update(field, occasion) : later[turn].push_back(field);
      }
  for (const auto& fields : later)
    for (const KxDbObjectId& field : fields) update(field, occasion);
  return Kstx::eOk;
}
