/*
 * Gets as much as possible out of a drawing's text that may be damaged. recoverDrawing goes from
 * the mildest means to the strongest: loading as it is, loading after mendBySeal, and loading what
 * DrawingRemains could collect. Only the last way mends objects, lists losses and may leave the
 * result doubtful.
 */
#include "host/kxdb/file/damaged_drawing.h"

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/file/drawing_remains.h"
#include "host/kxdb/file/mending.h"
#include "host/kxdb/file/ownership.h"
#include "kxdb/entity.h"
#include "kxdb/field.h"
#include "kxdb/layer.h"
#include "kxdb/layout.h"
#include "platform/strings/line_ends.h"

namespace {

void completeLayers(const KxDbDatabase& drawing) {
  const LockedLayersOpen all;
  for (const auto& [handle, id] : drawing.state().objects) {
    const auto* entity = liveObject<KxDbEntity>(id);
    // Only entities whose layer isn't there are opened for writing; they go to layer zero.
    if (entity && !liveObject<KxDbLayerTableRecord>(entity->layerId()))
      KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite)->setLayer(drawing.layerZero());
  }
}

// True for a dimension's block itself and for what such a block owns directly.
bool isDrawnWithDimension(const KxDbObject& object) {
  const ObjectSlot* owner = findSlot(object.ownerId());
  return ObjectKind::of(object).isDimensionBlock ||
         (owner && owner->object && ObjectKind::of(*owner->object).isDimensionBlock);
}

// Model space has got a new layout, texts still show what their fields said, and of a dimension only itself
// is known to the user.
bool isMissed(KxDbObjectId id) {
  // The id must still have its object, as for those that mendDrawing answers.
  const KxDbObject& object = *findSlot(id)->object;
  const auto* layout = dynamic_cast<const KxDbLayout*>(&object);
  return !object.isKindOf(KxDbField::desc()) && !(layout && layout->modelType()) &&
         !isDrawnWithDimension(object);
}

}  // namespace

std::wstring shownName(const KxRxClass* record, KxDbHandle handle) {
  const wchar_t* kind = record && record->dxfName() ? record->dxfName() : L"";
  // A class without a name, or with an empty one, is told as object: handle 42 gives object(2a).
  return text::format(L"%s(%x)", *kind ? kind : L"object", handle);
}

RecoveredDrawing recoverDrawing(std::string text) {
  text = text::withPlainLineEnds(std::move(text));
  auto drawing = std::make_unique<KxDbDatabase>(false);
  if (loadDrawing(*drawing, text) == Kstx::eOk) return {std::move(drawing), {}};
  const bool isProven = mendBySeal(text);
  if (isProven && loadDrawing(*drawing, text) == Kstx::eOk) return {std::move(drawing), {}};
  DrawingRemains remains(text);
  // Even without a drawing the caller learns what was lost.
  if (loadDrawing(*drawing, std::move(remains.drawing)) != Kstx::eOk) return {nullptr, remains.lost};
  for (const std::wstring& name : drawing->state().mended) remains.lost.push_back(name);
  for (const KxDbObjectId& id : mendDrawing(*drawing))
    if (isMissed(id)) remains.lost.push_back(shownName(id.objectClass(), id.handle()));
  completeLayers(*drawing);
  drawing->state().journal.discard();
  // What was known of it while it was in parts is left behind.
  auto whole = std::make_unique<KxDbDatabase>(false);
  // Goes through the same form as a saved file, so objects that the header doesn't own, directly
  // or through others, drop out here.
  if (loadDrawing(*whole, toText(storedDrawing(*drawing))) != Kstx::eOk) return {nullptr, remains.lost};
  return {std::move(whole), remains.lost, remains.missing, !isProven};
}
