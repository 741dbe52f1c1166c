#include <algorithm>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/formula_fields.h"
#include "host/kxdb/object_fields.h"
#include "host/kxdb/text_field.h"
#include "kxdb/table.h"

namespace {

bool takesUpOthers(KxDbObjectId id) {
  const auto* field = liveObject<KxDbField>(id);
  if (!field) return false;
  if (readsTexts(*field)) return true;
  const KxArray<KxDbObjectId> children = field->childIds();
  return std::any_of(children.begin(), children.end(), takesUpOthers);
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
  std::vector<KxDbObjectId> last;
  for (const auto& [handle, id] : database->state().objects)
    if (const auto* object = liveObject<KxDbObject>(id))
      for (const KxDbObjectId& field : fieldsOf(*object))
        takesUpOthers(field) ? last.push_back(field) : update(field, occasion);
  const FormulaMemory formulas;
  for (const KxDbObjectId& field : last) update(field, occasion);
  return Kstx::eOk;
}
