/*
 * Hides entities by a flag in their slot instead of a change to their members. A setter call goes
 * through only for a slot open for writing whose flag differs, and forgets the extents afterwards.
 */
#include "kxdb/isolation.h"

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "kxdb/database.h"
#include "kxdb/entity.h"

int kxdbIsolateVisibility(const KxDbEntity* entity) {
  const ObjectSlot* slot = entity ? findSlot(entity->objectId()) : nullptr;
  return slot && slot->isolated ? kKxDbIsolateHidden : 0;
}

// No change for a file, so that nobody is asked to save it.
void kxdbSetIsolateVisibility(KxDbEntity* entity, int visibility, bool) {
  ObjectSlot* slot = entity ? findSlot(entity->objectId()) : nullptr;
  const bool isolated = visibility == kKxDbIsolateHidden;
  if (!slot || !slot->writing || slot->isolated == isolated) return;
  DrawingState& drawing = slot->database->state();
  // Reads the flag as it is now, so it has to run before the next line.
  drawing.journal.keepIsolation(entity->objectId());
  slot->isolated = isolated;
  drawing.extents.forget();
}

bool kxdbGetIsolateState(const KxDbDatabase* database) { return database && database->state().isIsolated; }
void kxdbSetIsolateState(KxDbDatabase* database, bool isolated) {
  if (database) database->state().isIsolated = isolated;
}
