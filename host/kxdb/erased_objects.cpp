#include "host/kxdb/erased_objects.h"

#include <utility>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "kxcore/drawing_operations.h"

void ErasedObjects::note(const KxDbObject& object) {
  if (depth_ == 0 || object.objectId().handle() >= firstOwn_ || !object.isKindOf(KxDbEntity::desc())) return;
  if (std::exchange(isNew_, false)) before_ = std::exchange(last_, {});
  last_.push_back(object.objectId());
}

KxArray<KxDbObjectId> vrdbGetCommandEraseEntity(const KxDbDatabase* drawing) {
  KxArray<KxDbObjectId> erased;
  if (drawing)
    for (const KxDbObjectId id : drawing->state().erased.last())
      if (const ObjectSlot* slot = findSlot(id); slot && slot->presence == Presence::Erased)
        erased.append(id);
  return erased;
}
