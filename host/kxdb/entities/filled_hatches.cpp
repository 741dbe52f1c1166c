/*
 * Forgets the object and its persistent reactors, as hatches are such reactors of their outlines.
 */
#include "host/kxdb/entities/filled_hatches.h"

#include "kxdb/object.h"

void FilledHatches::forgetFollowersOf(const KxDbObject& object) {
  if (known_.empty()) return;
  forget(object.objectId());
  for (const KxDbObjectId& id : object.persistentReactors()) forget(id);
}
