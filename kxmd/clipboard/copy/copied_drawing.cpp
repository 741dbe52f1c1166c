/*
 * Copies objects into a drawing of their own and moves them so that their user coordinates become
 * world coordinates there. If any object can't be opened or moved, the whole copy is given up.
 */
#include "clipboard/copy/copied_drawing.h"

#include "access/object_access.h"
#include "kxcore/coordinates.h"
#include "kxcore/variables.h"
#include "kxdb/block.h"
#include "maintenance/associativity/dimension_update.h"
#include "maintenance/layouts/negative_factor.h"

namespace {

bool prepareCopiedDatabase(const KxDbDatabase& copied, const KxDbDatabase& source) {
  KxGeMatrix3d ucsToWorld;
  kxdbUcsMatrix(ucsToWorld, &source);
  const KxGeMatrix3d worldToUcs = ucsToWorld.inverse();
  const KxDbObjectPointer<KxDbBlockTableRecord> space(copied.modelSpaceId());
  if (!space) return false;
  for (const KxDbObjectId& id : space->entityIds()) {
    const auto entity = openObjectSafe<KxDbEntity>(id, KxDb::kForWrite);
    if (!entity || entity->transformBy(worldToUcs) != Kstx::eOk) return false;
    settleNegativeFactor(*entity, source.currentSpaceId() == source.paperSpaceId());
  }
  // A second pass, which starts only when every object has been moved.
  for (const KxDbObjectId& id : space->entityIds()) freeFromLostGeometry(id);
  return true;
}

}  // namespace

std::unique_ptr<KxDbDatabase> makeCopiedDrawing(const KxDbDatabase& source, const KxArray<KxDbObjectId>& ids,
                                                const KxGePoint3d& basePoint) {
  KxDbDatabase* made = nullptr;
  if (source.wblock(made, ids, basePoint) != Kstx::eOk) return nullptr;
  // Owned from here on, so that a failed preparation deletes the drawing.
  std::unique_ptr<KxDbDatabase> copied(made);
  if (!prepareCopiedDatabase(*copied, source)) return nullptr;
  const KxResBuf off{.type = RTSHORT};
  // The variable is set in the copy; the user's drawing keeps its own.
  kxedSetVarEx(copied.get(), L"LWDISPLAY", &off, nullptr, false);
  return copied;
}
