#include "host/sheetset/field_evaluator.h"

#include <set>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/id_set.h"
#include "host/kxdb/layouts.h"
#include "host/sheetset/sheet_set.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/layout.h"

namespace {

// Null for one that stands nowhere yet.
KxDbObjectId blockAround(const KxDbField& field) {
  constexpr int kMostOwners = 100;  // in a damaged drawing they may go round in a circle
  KxDbObjectId at = field.ownerId();
  for (int i = 0; i < kMostOwners; ++i) {
    if (liveObject<KxDbBlockTableRecord>(at)) return at;
    const auto* object = liveObject<KxDbObject>(at);
    if (!object) return {};
    at = object->ownerId();
  }
  return {};
}

// Those on which a block is seen, also inside others.
void collectLayouts(KxDbObjectId id, IdSet& passed, std::set<const KxDbLayout*>& layouts) {
  const auto* block = liveObject<KxDbBlockTableRecord>(id);
  if (!block || !passed.insert(id).second) return;
  if (const auto* layout = liveObject<KxDbLayout>(block->getLayoutId())) {
    layouts.insert(layout);
    return;
  }
  for (const auto& [handle, other] : block->database()->state().objects)
    if (const auto* reference = liveObject<KxDbBlockReference>(other);
        reference && reference->blockTableRecord() == id)
      collectLayouts(reference->ownerId(), passed, layouts);
}

// The one sheet that shows the field, or is about to. The model may be seen on any.
const SMComponent* sheetOf(const SMDatabase& database, const KxDbDatabase& drawing, const KxDbField& field) {
  IdSet passed;
  std::set<const KxDbLayout*> layouts;
  collectLayouts(blockAround(field), passed, layouts);
  if (layouts.empty() && !drawing.tilemode()) layouts.insert(layoutOf(drawing));
  const KxDbLayout* only = layouts.size() == 1 ? *layouts.begin() : nullptr;
  const bool isOnPaper = only && !only->modelType();
  return database.findSheet(drawing.getFilename().view(), isOnPaper ? only->layoutName().view() : L"");
}

// Takes a step such as Component("a1"). off the front of a path, and answers what stands in its quotes.
std::optional<std::wstring> takeStep(std::wstring_view& path, const std::wstring& name) {
  const std::wstring start = name + L"(\"";
  constexpr std::wstring_view kEnd = L"\").";
  const std::size_t end = path.find(kEnd);
  if (!path.starts_with(start) || end == path.npos) return std::nullopt;
  const std::wstring named(path.substr(start.size(), end - start.size()));
  path.remove_prefix(end + kEnd.size());
  return named;
}

FieldResult valueOf(const SMComponent* component, std::wstring_view property) {
  const auto value = component ? component->property(property) : std::nullopt;
  return value ? FieldResult(*value) : FieldResult(Kstx::eKeyNotFound);
}

FieldResult evaluatePath(const std::wstring& file, std::wstring_view path) {
  const auto database = readSheetSet(file);
  if (takeStep(path, L"SheetSet") != database->sheetSet.id) return Kstx::eKeyNotFound;
  const auto id = takeStep(path, L"Component");
  if (!id) return valueOf(&database->sheetSet, path);
  std::vector<SMComponent*> found;
  collect(database->sheetSet, found, [&](const SMComponent& part) { return part.id == *id; });
  return valueOf(found.empty() ? nullptr : found.front(), path);
}

FieldResult evaluateOwn(std::wstring_view path, const EvaluatedField& asked) {
  KxString file;
  if (!kxutGetSheetSetPath(asked.drawing, file)) throw SheetSetError{L"The drawing belongs to no sheet set."};
  const auto database = readSheetSet(file.kszPtr());
  const std::size_t dot = std::min(path.find(L'.'), path.size() - 1);
  const std::wstring_view component = path.substr(0, dot), property = path.substr(dot + 1);
  if (component == L"SheetSet") return valueOf(&database->sheetSet, property);
  const SMComponent* sheet = sheetOf(*database, *asked.drawing, asked.field);
  if (component == L"Sheet") return valueOf(sheet, property);
  if (component == L"Subset") return valueOf(sheet ? sheet->nearest(SMTools::kSubset) : nullptr, property);
  return Kstx::eInvalidInput;
}

// Gets a value when a sheet or a view is placed, and lacks none before.
bool isPlaceholder(std::wstring_view request) {
  return request.starts_with(L"?Sheet.") || request.starts_with(L"?View.");
}

}  // namespace

FieldResult evaluateSheetSetField(std::wstring_view request, const EvaluatedField& asked) {
  // In a drawing the user must see that the value is missing.
  const KxValue missing = asked.field.objectId().isNull() ? KxValue() : KxValue(L"####");
  if (request.empty()) return {Kstx::eInvalidInput, missing};
  if (isPlaceholder(request) && !missing.isEmpty()) return {Kstx::eOk, missing};
  try {
    const auto file = takeStep(request, L"Database");
    const FieldResult found = file ? evaluatePath(*file, request) : evaluateOwn(request, asked);
    return found.status == Kstx::eOk ? found : FieldResult(found.status, missing);
  } catch (const SheetSetError&) {
    return lastResult(asked.field, Kstx::eFileNotFound, missing);
  }
}
