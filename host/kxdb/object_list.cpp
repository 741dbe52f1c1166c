/*
 * Lists the ids of a drawing's objects; erase() leaves its entry, so erased ones appear too.
 */
#include "kxdb/object_list.h"

#include "host/kxdb/drawing_state.h"
#include "kxdb/database.h"

KxArray<KxDbObjectId> kxdbObjectsOf(const KxDbDatabase& drawing) {
  KxArray<KxDbObjectId> all;
  for (const auto& [handle, id] : drawing.state().objects) all.append(id);
  return all;
}
