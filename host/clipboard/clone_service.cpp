/*
 * Hands cloning to copyTransformed and reports only whether it succeeded; the ids of the copies
 * are dropped.
 */
#include "host/clipboard/clone_service.h"

#include "host/kxdb/transformed_copies.h"

bool CloneService::clone(KxDbObjectId owner, const KxArray<KxDbObjectId>& objects,
                         const KxGeMatrix3d& transform) {
  KxArray<KxDbObjectId> copies;
  return copyTransformed(objects, owner, transform, copies) == Kstx::eOk;
}
