/*
 * Works out the value of a field that asks an object for one of its properties.
 * evaluateObjectProperty splits the request, turns the first part into an object id and passes a
 * way to get the value to the results kept with the drawing. valueOf tries a numbered parameter,
 * then the properties of the class, and last the name in the drawing. The contents of a text may
 * come from fields themselves, so leadsBack first follows these from object to object and refuses
 * a request that would depend on its own answer.
 */
#include "host/kxdb/fields/object_fields.h"

#include <cwchar>
#include <set>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/field_code.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/placeholders.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/gone_objects.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/properties/property.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/block_tools.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/table.h"

namespace {

constexpr const wchar_t* kContents = L"TextString";

// What stands before and behind the end of "Object(".
struct ObjectPath {
  explicit ObjectPath(std::wstring_view request) {
    constexpr std::wstring_view kStart = L"Object(", kEnd = L").";
    // The first ")." ends the object: Object(%<\_ObjId 12>%).Area gives %<\_ObjId 12>% and Area. A
    // request of another form leaves both parts empty, which objectOf turns into a null id.
    const std::size_t end = request.find(kEnd);
    if (!request.starts_with(kStart) || end == request.npos) return;
    object = request.substr(kStart.size(), end - kStart.size());
    property = text::trim(request.substr(end + kEnd.size()));
  }

  std::wstring_view object;
  std::wstring_view property;
};

KxDbObjectId referenceThatShows(const KxDbField& field) {
  const auto* attribute = liveObject<KxDbAttribute>(objectWithField(field));
  return attribute && liveObject<KxDbBlockReference>(attribute->ownerId()) ? attribute->ownerId()
                                                                           : KxDbObjectId();
}

// A field that was copied without its object.
bool isObjectMissing(std::wstring_view named) {
  std::uint64_t number = 0;
  // The length is tested as well, since number is also 0 when there is no placeholder at all.
  return placeholderLength(named, L"_ObjId", number) > 0 && number == 0;
}

KxDbObjectId objectOf(std::wstring_view named, const KxDbField& field) {
  std::uint64_t number = 0;
  if (placeholderLength(named, L"_ObjId", number) > 0) return KxDbObjectId(number);
  return named.starts_with(L"?BlockRefId") ? referenceThatShows(field) : KxDbObjectId();
}

// Of all fields in its text or in its cells, also inside each other.
std::vector<const KxDbField*> fieldsIn(KxDbObjectId id) {
  std::vector<const KxDbField*> all;
  const auto* object = liveObject<KxDbObject>(id);
  if (!object) return all;
  if (const KxDbField* text = textFieldOf(*object)) all.push_back(text);
  if (const auto* table = liveObject<KxDbTable>(id))
    for (const KxDbTableCell& cell : table->cells())
      for (const KxDbCellContent& content : cell.contents)
        if (const auto* field = liveObject<KxDbField>(content.field)) all.push_back(field);
  // The list grows while it is walked, which takes in children of children; an index stays valid
  // where push_back could break an iterator.
  for (std::size_t i = 0; i < all.size(); ++i)
    for (const KxDbObjectId& child : all[i]->childIds())
      if (const auto* field = liveObject<KxDbField>(child)) all.push_back(field);
  return all;
}

// Whether it may take up what others say: a formula does, and one that shows the contents of a text.
bool readsTexts(const KxDbField& field) {
  const KxString whole = field.getFieldCode();
  const FieldCode code(whole.view());
  return code.evaluator == kFormulaEvaluator ||
         text::equalNoCase(ObjectPath(code.request).property, kContents);
}

// Whether the contents of an object follow from the field that asks for them. They count as doing so when too
// much lies between to look at each time.
bool leadsBack(KxDbObjectId from, const KxDbField& field) {
  constexpr std::size_t kMostObjects = 1000;
  const KxDbObjectId start = objectWithField(field);
  std::set<KxDbObjectId> seen;
  std::vector<KxDbObjectId> waiting{from};
  while (!waiting.empty()) {
    const KxDbObjectId id = waiting.back();
    waiting.pop_back();
    // If text A shows the contents of B and B those of A, start is A: the walk begins at B, finds
    // A named there and ends. With a null start only the limit can give true.
    if ((id == start && !start.isNull()) || seen.size() > kMostObjects) return true;
    // Circles that do not touch start end here, as no object is looked into twice.
    if (!seen.insert(id).second) continue;
    for (const KxDbField* inside : fieldsIn(id))
      if (readsTexts(*inside))
        for (const KxDbObjectId& named : kxdbGetFieldObjectIds(inside)) waiting.push_back(named);
  }
  return false;
}

// Parameter(2).Width, with the number that the tools gave the property.
FieldResult dynamicProperty(KxDbObjectId reference, std::wstring_view path) {
  const KxDbDynBlocksTools* tools = kxdbGetDynBlocksTools(false);
  // For Parameter(2).Width start is 10 and end is 11, so the number is 2 and the name begins at
  // 13.
  const std::size_t start = path.find(L'(') + 1, end = path.find(L").");
  if (!tools || end == path.npos) return Kstx::eKeyNotFound;
  const KxArray<KxDbDynamicProperty> all = tools->properties(reference);
  const long number = std::wcstol(std::wstring(path.substr(start, end - start)).c_str(), nullptr, 10);
  if (number < 0 || number >= all.length()) return Kstx::eKeyNotFound;
  const KxDbDynamicProperty& found = all[static_cast<int>(number)];
  // The name has to agree with the number, or another property's value would be shown when the
  // numbers have shifted.
  return found.name == KxString(path.substr(end + 2)) ? FieldResult(found.value) : Kstx::eKeyNotFound;
}

FieldResult valueOf(KxDbObjectId id, std::wstring_view name, const KxDbField& reader) {
  const auto* object = liveObject<KxDbObject>(id);
  if (!object) return Kstx::eNullObjectId;
  if (name.starts_with(L"Parameter(")) return dynamicProperty(id, name);
  const ObjectProperty* property = findProperty(object->isA(), name);
  // The name in the drawing is asked for only when the class has no such property of its own.
  if (!property && text::equalNoCase(name, L"Name")) {
    const KxString found = nameInDrawing(id);
    return found.isEmpty() ? FieldResult(Kstx::eKeyNotFound) : FieldResult(found);
  }
  if (!property) return Kstx::eKeyNotFound;
  // Stands before the value is read; other properties are spared the walk, which may visit many
  // objects.
  if (text::equalNoCase(property->name, kContents) && leadsBack(id, reader)) return Kstx::eInvalidContext;
  return property->shown(*object);
}

}  // namespace

FieldResult evaluateObjectProperty(std::wstring_view request, const EvaluatedField& asked) {
  const ObjectPath path(request);
  if (isObjectMissing(path.object)) return lastResult(asked.field, Kstx::eNullObjectId);
  const KxDbObjectId id = objectOf(path.object, asked.field);
  // An id counts only in the drawing that asks; one from another drawing is treated as null.
  if (!asked.drawing || id.database() != asked.drawing) return Kstx::eNullObjectId;
  const bool isThere = !isGone(id);
  // The callback refers to locals, so it must not be kept beyond this call. A gone object gives
  // eWasErased, and any other that is not live gives eNullObjectId.
  return asked.drawing->state().results.readObject(
      id, [&] { return isThere ? valueOf(id, path.property, asked.field) : FieldResult(Kstx::eWasErased); });
}
