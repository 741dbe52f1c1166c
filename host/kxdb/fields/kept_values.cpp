/*
 * Makes fields into plain values where they would no longer tell what they show, and fits the
 * formats of fields that tell of scaled objects. The first job repeats over the fields of a
 * drawing: one that is alone in a table cell gives way to a cell value, another becomes a text
 * field with its last text as code. The second walks the fields of the drawing in which the
 * objects lie and puts the growth of the number into the format, so that the field itself lives
 * on.
 */
#include <memory>
#include <set>

#include "host/host.h"
#include "host/kxdb/cell_values.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/properties/property.h"
#include "host/kxdb/value_format.h"
#include "kxdb/angular_dimensions.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/kept_field_values.h"
#include "kxdb/table.h"

namespace {

// The drawing is handed over apart from the field, so that a field can also be asked what it would
// tell in another drawing.
KxString valueIn(KxDbDatabase& drawing, const KxDbField& field) {
  return Host::current().fieldEvaluators.evaluate(field, &drawing).value.format();
}

// One that tells the time, say, goes on doing so.
bool staysTrue(const KxDbField& field, KxDbDatabase& source) {
  // The first test takes the field where it stands: what it tells now must be the text it shows.
  const KxString now = valueIn(*field.database(), field);
  if (now == field.getFieldCode(KxDbField::kEvaluatedText)) return true;
  const std::unique_ptr<KxDbField> free(field.clone());
  // An AcVar whose text is out of date may still stay, as long as both drawings tell the same now.
  // Where they differ, it told of the source and has to become a text.
  return field.evaluatorId() == L"AcVar" && free && now == valueIn(source, *free);
}

// A number stays one, so that formulas go on counting it.
void keepInCell(KxDbTable& table, const KxDbTableCell& cell, int content) {
  KxValue value = table.value(cell.row, cell.column, content);
  // What is neither an int nor a double is read again from the shown text.
  if (!value.get<int>() && !value.get<double>())
    value = fieldValueInContents(table.textString(cell.row, cell.column, content).view());
  table.setValue(cell.row, cell.column, content, value, kParseWithPoints);
}

// Whether the field is all that a cell shows.
bool keepInCell(const KxDbField& field) {
  // Does more than answer: after true the value already stands in the cell, and the caller must
  // leave the field alone. The owner has to be a field too, as cells hold the id of that outer
  // one.
  const auto* whole = liveObject<KxDbField>(field.ownerId());
  const KxDbObjectPointer<KxDbTable> table(objectWithField(field), KxDb::kForWrite);
  if (!whole || !table || soleFieldOf(*whole) != &field) return false;
  // A copy, for the table is written to while a cell of this array is still in use.
  const KxArray<KxDbTableCell> cells = table->cells();
  for (const KxDbTableCell& cell : cells)
    for (int i = 0; i < cell.contents.length(); ++i) {
      if (cell.contents[i].field != whole->objectId()) continue;
      keepInCell(*table, cell, i);
      return true;
    }
  return false;
}

void keepValue(KxDbObjectId id) {
  const auto* field = liveObject<KxDbField>(id);
  // An earlier field of the same list may have taken this one along, so the id is looked up anew.
  if (!field || keepInCell(*field)) return;
  const KxDbObjectPointer<KxDbField> open(id, KxDb::kForWrite);
  if (open)
    open->setFieldCode(open->getFieldCode(KxDbField::kEvaluatedText),
                       KxDbField::kFieldCode | KxDbField::kTextField);
}

}  // namespace

// What formulas say may follow from fields that have become texts.
void kxdbKeepFieldValues(KxDbDatabase& made, KxDbDatabase& source) {
  for (bool hasChanged = true; hasChanged;) {
    // Ids are gathered before anything changes, because keeping a value may alter the set that is
    // being walked through.
    KxArray<KxDbObjectId> changing;
    for (const KxDbObjectId id : made.state().fields) {
      const auto* field = liveObject<KxDbField>(id);
      if (field && !field->evaluatorId().isEmpty() && !staysTrue(*field, source)) changing.append(id);
    }
    for (const KxDbObjectId& id : changing) keepValue(id);
    hasChanged = !changing.isEmpty();
  }
}

namespace {

// How the number that a field tells of an object grows with that.
double growthOf(const KxDbField& field, KxDbObjectId object, double factor) {
  const auto name = field.getData(L"ObjectPropertyName");
  const ObjectProperty* property = name && name->get<KxString>()
                                       ? findProperty(object.objectClass(), name->get<KxString>()->view())
                                       : nullptr;
  // With a factor of 2 a length grows by 2 and an area by 4, but the angle of an angular dimension
  // stays as it is.
  const auto* entity = liveObject<KxDbEntity>(object);
  const bool isAngle = entity && (entity->isKindOf(KxDb2LineAngularDimension::desc()) ||
                                  entity->isKindOf(KxDb3PointAngularDimension::desc()));
  if (!property || isAngle) return 1;
  return property->type == ObjectProperty::kLength ? factor
         : property->type == ObjectProperty::kArea ? factor * factor
                                                   : 1;
}

}  // namespace

void kxdbKeepMeasuredValues(const KxArray<KxDbObjectId>& scaled, double factor) {
  if (scaled.isEmpty()) return;
  const LockedLayersOpen all;
  const std::set<KxDbObjectId> objects(scaled.begin(), scaled.end());
  for (const KxDbObjectId id : scaled[0].database()->state().fields) {
    const auto* field = liveObject<KxDbField>(id);
    if (!field || field->evaluatorId() != L"AcObjProp") continue;
    for (const KxDbObjectId& named : kxdbGetFieldObjectIds(field)) {
      const double growth = objects.contains(named) ? growthOf(*field, named, factor) : 1;
      if (growth == 1) continue;
      if (const KxDbObjectPointer<KxDbField> open(id, KxDb::kForWrite); open)
        open->setFormat(enlarged(open->getFormat().view(), growth));
      // One growth for each field: the format would otherwise be enlarged again for the next
      // object it names.
      break;
    }
  }
}
