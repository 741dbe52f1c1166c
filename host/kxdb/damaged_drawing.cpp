/*
 * Rebuilds a drawing from whatever objects a damaged text still yields. readable keeps the objects
 * that fit their class, clears references to the others and makes sure of a header; recoverDrawing
 * loads the result. If the essential parts are there, that drawing is the answer. Otherwise its
 * loose entities are cloned into the model space of a new one.
 */
#include "host/kxdb/damaged_drawing.h"

#include "host/kxdb/drawing_file.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/header.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"
#include "kxdb/text_style.h"
#include "kxdb/view_records.h"

namespace {

// Whether an object of the class can be made, and takes the members.
bool fits(const StoredDrawing::Object& object) {
  const KxRxClass* record = kxrxFindKxRxClass(object.className.c_str());
  if (!record || !record->isDerivedFrom(KxDbObject::desc())) return false;
  const std::unique_ptr<KxDbObject> trial(static_cast<KxDbObject*>(record->create()));
  ObjectRecord members = object.members;
  // The ids can't be resolved yet, so the trial object gets null ones; only the kinds of the
  // members are tested.
  members.translate([](const StoredId&) { return KxDbObjectId(); });
  return trial && members.writeTo(*trial) == Kstx::eOk;
}

StoredDrawing readable(std::string_view text) {
  StoredDrawing drawing{.objects = readableObjects(text)};
  std::erase_if(drawing.objects, [](const auto& entry) { return !fits(entry.second); });
  for (auto& [handle, object] : drawing.objects) {
    // The last entry decides, which relies on handles in rising order: 1, 5 and 9 give 10.
    drawing.nextHandle = handle + 1;
    if (object.className == KxDbHeader::desc()->name()) drawing.header = handle;
    // This needs the unfit objects erased already, or references to them would stay.
    object.members.translate([&](const StoredId& reference) {
      return drawing.objects.contains(reference.id.number()) ? reference.id : KxDbObjectId();
    });
  }
  // Handle 0 stands for no header found; the new one takes the next free handle.
  if (drawing.header == 0) {
    drawing.header = drawing.nextHandle++;
    drawing.objects[drawing.header] = {KxDbHeader::desc()->name(), ObjectRecord(KxDbHeader())};
  }
  return drawing;
}

// Whether everything is there that a drawing can't be worked on without.
bool isComplete(const KxDbDatabase& drawing) {
  for (const KxDbObjectId& id :
       {drawing.layerZero(), drawing.clayer(), drawing.textstyle(), drawing.modelSpaceId(),
        drawing.paperSpaceId(), drawing.namedObjectsDictionaryId(), kxdbGetCurVportTableRecordId(&drawing)})
    if (id.isErased()) return false;
  return true;
}

// The entities that belong to no block but the model space, in the order of their making.
KxArray<KxDbObjectId> looseEntities(const KxDbDatabase& drawing) {
  KxArray<KxDbObjectId> found;
  for (const auto& [handle, id] : drawing.state().objects) {
    const auto* entity = liveObject<KxDbEntity>(id);
    const auto* block = entity ? liveObject<KxDbBlockTableRecord>(entity->ownerId()) : nullptr;
    // An entity whose owner is gone or is no block counts as loose too, while those inside other
    // blocks are left out.
    if (entity && (!block || block->getName() == kKxDbModelSpace)) found.append(id);
  }
  return found;
}

}  // namespace

std::unique_ptr<KxDbDatabase> recoverDrawing(std::string_view text) {
  // Without default contents, so that isComplete judges only what the text gave.
  auto read = std::make_unique<KxDbDatabase>(false);
  if (loadDrawing(*read, readable(text)) != Kstx::eOk) return nullptr;
  if (isComplete(*read)) return read;
  auto rebuilt = std::make_unique<KxDbDatabase>();
  const KxArray<KxDbObjectId> entities = looseEntities(*read);
  KxDbIdMapping mapping;
  const bool copied = kxdbDeepCloneObjects(entities, rebuilt->modelSpaceId(), mapping) == Kstx::eOk;
  for (const KxDbObjectId& id : entities) {
    const KxDbObjectPointer<KxDbEntity> entity(mapping.compute(id).value, KxDb::kForWrite);
    // A clone may arrive without a layer, for instance when readable cleared the reference.
    if (entity && entity->layerId().isNull()) entity->setLayer(rebuilt->layerZero());
  }
  return copied && !entities.isEmpty() ? std::move(rebuilt) : nullptr;
}
