#include "host/kxdb/file/damaged_drawing.h"

#include <set>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/file/mending.h"
#include "host/kxdb/file/wrong_letters.h"
#include "host/kxdb/header.h"
#include "kxdb/dictionary.h"
#include "kxdb/entity.h"
#include "kxdb/field.h"
#include "kxdb/layout.h"
#include "kxdb/symbol_table.h"
#include "platform/strings/line_ends.h"

namespace {

const KxRxClass* classNamed(const std::wstring& name) {
  const KxRxClass* record = kxrxFindKxRxClass(name.c_str());
  return record && record->isDerivedFrom(KxDbObject::desc()) ? record : nullptr;
}

std::unique_ptr<KxDbObject> make(const KxRxClass* record) {
  return std::unique_ptr<KxDbObject>(record ? static_cast<KxDbObject*>(record->create()) : nullptr);
}

bool fits(const StoredDrawing::Object& object) {
  const std::unique_ptr<KxDbObject> trial = make(classNamed(object.className));
  ObjectRecord members = object.members;
  members.translate([](const StoredId&) { return KxDbObjectId(); });
  return trial && members.writeTo(*trial) == Kstx::eOk;
}

// The last class in the members tells an object's own when that can't be read.
void completeClass(StoredDrawing::Object& object) {
  if (classNamed(object.className)) return;
  for (const StoredValue& value : object.members.values)
    if (const auto* record = std::get_if<const KxRxClass*>(&value); record && *record)
      object.className = (*record)->name();
}

// What holds others together is worth an empty one in its place.
bool holdsOthers(const KxRxClass* record) {
  for (const KxRxClass* kind :
       {KxDbHeader::desc(), KxDbSymbolTable::desc(), KxDbSymbolTableRecord::desc(), KxDbDictionary::desc()})
    if (record && record->isDerivedFrom(kind)) return true;
  return false;
}

class Remains {
 public:
  explicit Remains(std::string_view text) {
    drawing.macros = remainingMacros(text);
    for (RemainingObject& remaining : remainingObjects(text)) add(std::move(remaining));
    for (StoredDrawing::Object& object : unnumbered_) drawing.objects[nextHandle()] = std::move(object);
    if (drawing.objects.empty()) return;
    for (const auto& [handle, object] : drawing.objects)
      if (object.className == KxDbHeader::desc()->name() && drawing.header == 0) drawing.header = handle;
    if (drawing.header == 0) {
      drawing.header = nextHandle();
      drawing.objects[drawing.header] = {KxDbHeader::desc()->name(), ObjectRecord(KxDbHeader())};
    }
    drawing.nextHandle = nextHandle();
    for (auto& [handle, object] : drawing.objects)
      object.members.translate([&](const StoredId& reference) {
        if (drawing.objects.contains(reference.id.number())) return reference.id;
        const bool isNews = !reference.id.isNull() && !named_.contains(reference.id.number());
        if (reference.isOwned() && isNews) missing_.insert(reference.id.number());
        return KxDbObjectId();
      });
  }

  StoredDrawing drawing;
  std::vector<std::wstring> lost;
  std::size_t missing() const { return missing_.size(); }

 private:
  KxDbHandle nextHandle() const { return drawing.objects.empty() ? 1 : drawing.objects.rbegin()->first + 1; }

  void add(RemainingObject remaining) {
    auto& [handle, object] = remaining;
    completeClass(object);
    if (!fits(object) || object.members.values.empty()) {
      const KxRxClass* record = classNamed(object.className);
      lost.push_back(shownName(record, handle));
      named_.insert(handle);
      const std::unique_ptr<KxDbObject> empty = holdsOthers(record) ? make(record) : nullptr;
      if (!empty) return;
      object.members = ObjectRecord(*empty);
    }
    const bool isNumbered = handle > 0 && handle < StoredDrawing::kHandles - 1;
    if (!isNumbered || !drawing.objects.try_emplace(handle, object).second)
      unnumbered_.push_back(std::move(object));
  }

  std::vector<StoredDrawing::Object> unnumbered_;
  std::set<KxDbHandle> named_, missing_;
};

void completeLayers(const KxDbDatabase& drawing) {
  const LockedLayersOpen all;
  for (const auto& [handle, id] : drawing.state().objects) {
    const auto* entity = liveObject<KxDbEntity>(id);
    if (entity && entity->layerId().isNull())
      KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite)->setLayer(drawing.layerZero());
  }
}

// Model space has got a new layout, and texts still show what their fields said.
bool isMissed(KxDbObjectId id) {
  const auto* layout = dynamic_cast<const KxDbLayout*>(findSlot(id)->object.get());
  return id.objectClass() != KxDbField::desc() && !(layout && layout->modelType());
}

}  // namespace

std::wstring shownName(const KxRxClass* record, KxDbHandle handle) {
  const wchar_t* kind = record && record->dxfName() ? record->dxfName() : L"";
  return text::format(L"%s(%x)", *kind ? kind : L"object", handle);
}

RecoveredDrawing recoverDrawing(std::string text) {
  text = text::withPlainLineEnds(std::move(text));
  auto drawing = std::make_unique<KxDbDatabase>(false);
  if (loadDrawing(*drawing, text) == Kstx::eOk) return {std::move(drawing), {}};
  const bool isProven = mendBySeal(text);
  if (isProven && loadDrawing(*drawing, text) == Kstx::eOk) return {std::move(drawing), {}};
  const std::vector<StoredPiece> mended = mendLetters(text);
  Remains remains(text);
  for (const StoredPiece& piece : mended)
    remains.lost.push_back(shownName(classNamed(piece.object.className), piece.handle));
  if (loadDrawing(*drawing, std::move(remains.drawing)) != Kstx::eOk) return {nullptr, remains.lost};
  for (const std::wstring& name : drawing->state().mended) remains.lost.push_back(name);
  for (const KxDbObjectId& id : mendDrawing(*drawing))
    if (isMissed(id)) remains.lost.push_back(shownName(id.objectClass(), id.handle()));
  completeLayers(*drawing);
  drawing->state().journal.discard();
  // What was known of it while it was in parts is left behind.
  auto whole = std::make_unique<KxDbDatabase>(false);
  if (loadDrawing(*whole, toText(storedDrawing(*drawing))) == Kstx::eOk) drawing = std::move(whole);
  return {std::move(drawing), remains.lost, remains.missing(), !isProven};
}
