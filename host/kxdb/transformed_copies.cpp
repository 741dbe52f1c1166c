#include "host/kxdb/transformed_copies.h"

#include "host/kxdb/copied_relations.h"
#include "host/kxdb/drawing_order.h"
#include "host/kxdb/drawings.h"
#include "kxdb/clone.h"
#include "kxdb/entity.h"
#include "kxdb/open.h"

Kstx::ErrorStatus copyTransformed(const KxArray<KxDbObjectId>& ids, KxDbObjectId owner,
                                  const KxGeMatrix3d& transform, KxArray<KxDbObjectId>& copies) {
  const LockedLayersOpen inside;
  KxDbIdMapping mapping;
  const KxArray<KxDbObjectId> ordered = inDrawingOrder(ids);
  Kstx::ErrorStatus status = kxdbDeepCloneObjects(ordered, owner, mapping);
  if (status != Kstx::eOk) return status;
  for (const KxDbObjectId& id : ordered) copies.append(mapping.compute(id).value);
  for (const KxDbObjectId& id : copies)
    if (status == Kstx::eOk)
      status = KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite)->transformBy(transform);
  if (status == Kstx::eOk) {
    keepRelations(mapping, owner);
    return status;
  }
  for (const KxDbObjectId& id : copies) KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite)->erase();
  copies.removeAll();
  return status;
}
