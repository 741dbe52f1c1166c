/*
 * Climbs from an object through its owners, at most ten steps, until one isn't live; unknown ids
 * count as gone.
 */
#include "host/kxdb/gone_objects.h"

#include "host/kxdb/drawings.h"

bool isGone(KxDbObjectId id) {
  constexpr int kDeepest = 10;
  const ObjectSlot* slot = findSlot(id);
  if (!slot) return true;
  for (int i = 0; slot && slot->presence == Presence::Live && i < kDeepest; ++i)
    slot = findSlot(slot->object->ownerId());
  return slot && slot->presence != Presence::Live;
}
