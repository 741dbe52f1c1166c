/*
 * Passes the entities erased during a command on to the journal, and later answers which of them
 * are still erased.
 */
#include "host/kxdb/erased_objects.h"

#include <utility>

#include "host/kxdb/drawing_state.h"
#include "kxcore/drawing_operations.h"

void ErasedObjects::note(const KxDbObject& object) {
  // Handles from firstOwn_ on were given out during the command: if that is 80, entity 79 is noted
  // and 80 is not.
  if (depth_ == 0 || isUnnoticed_ || object.objectId().handle() >= firstOwn_) return;
  // Only the first entity noted in a command passes true. The exchange runs after the kind test,
  // so erasing another object first does not use it up.
  if (object.isKindOf(KxDbEntity::desc()))
    journal_.noteErased(object.objectId(), std::exchange(isNew_, false));
}

// Entities brought back since then are left out, and without a drawing the list is empty.
KxArray<KxDbObjectId> vrdbGetCommandEraseEntity(const KxDbDatabase* drawing) {
  KxArray<KxDbObjectId> erased;
  if (drawing)
    for (const KxDbObjectId id : drawing->state().journal.lastErased())
      if (const ObjectSlot* slot = findSlot(id); slot && slot->presence == Presence::Erased)
        erased.append(id);
  return erased;
}
