/*
 * Picks the wanted ids out of the entity list of the block that owns the first one. Ids that this
 * list lacks drop out.
 */
#include "host/kxdb/drawing_order.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/id_set.h"
#include "kxdb/block.h"
#include "kxdb/entity.h"

KxArray<KxDbObjectId> inDrawingOrder(const KxArray<KxDbObjectId>& ids) {
  const auto* any = ids.isEmpty() ? nullptr : liveObject<KxDbEntity>(ids[0]);
  const auto* block = any ? liveObject<KxDbBlockTableRecord>(any->ownerId()) : nullptr;
  // Without a living first entity and block the ids return as they came.
  if (!block) return ids;
  const IdSet wanted(ids.begin(), ids.end());
  KxArray<KxDbObjectId> ordered;
  for (const KxDbObjectId& id : block->entityIds())
    if (wanted.contains(id)) ordered.append(id);
  return ordered;
}
