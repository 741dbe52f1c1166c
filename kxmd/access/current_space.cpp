#include "access/current_space.h"

#include "access/working_drawing.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/open.h"

KxDbObjectId appendToCurrentSpace(std::unique_ptr<KxDbEntity> entity) {
  const KxDbDatabase* drawing = workingDrawing();
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing ? drawing->currentSpaceId() : KxDbObjectId(),
                                                      KxDb::kForWrite);
  if (!space || space->appendKxDbEntity(entity.get()) != Kstx::eOk) return {};
  return KxDbObjectPointer<KxDbEntity>(entity.release())->objectId();
}
