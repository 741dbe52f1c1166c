/*
 * Loads the drawing behind an external reference when it is first asked for, and gives out the
 * entities a block shows. Loaded drawings belong to the state of the referring database.
 */
#include "host/kxdb/external_drawings.h"

#include "host/host.h"
#include "host/kxdb/drawing_state.h"

KxDbDatabase* KxDbBlockTableRecord::xrefDatabase(bool) const {
  if (!isFromExternalReference() || !database()) return nullptr;
  // A reference into the stored map, so that filling it below keeps the drawing for the next call.
  std::unique_ptr<KxDbDatabase>& drawing = database()->state().externalDrawings[objectId()];
  KxString file;
  kxdbHostApplicationServices()->findFile(file, pathName(), database(), 0);
  if (!drawing && !file.isEmpty()) {
    drawing = std::make_unique<KxDbDatabase>(false);
    // A drawing that fails to load is dropped again, which leaves the entry null, and the next
    // call tries anew.
    if (drawing->readDwgFile(file) != Kstx::eOk) drawing.reset();
  }
  return drawing.get();
}

KxArray<KxDbObjectId> blockContents(const KxDbBlockTableRecord& block) {
  // For an external reference the ids belong to the other drawing's model space. If it cannot be
  // loaded the block has no contents.
  if (!block.isFromExternalReference()) return block.entityIds();
  const KxDbDatabase* drawing = block.xrefDatabase(true);
  const auto* space = drawing ? liveObject<KxDbBlockTableRecord>(drawing->modelSpaceId()) : nullptr;
  return space ? space->entityIds() : KxArray<KxDbObjectId>();
}
