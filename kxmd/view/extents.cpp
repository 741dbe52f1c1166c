/*
 * Grows a box point by point and unites the extents of database objects in it.
 */
#include "view/extents.h"

#include <algorithm>

#include "kxdb/entity.h"
#include "kxdb/open.h"
#include "kxgi/extents.h"

void Extents::add(const KxGePoint3d& p) {
  if (isEmpty()) least = most = p;
  least = {std::min(least.x, p.x), std::min(least.y, p.y), std::min(least.z, p.z)};
  most = {std::max(most.x, p.x), std::max(most.y, p.y), std::max(most.z, p.z)};
}

Extents extentsOf(const KxArray<KxDbObjectId>& objects) {
  Extents box;
  for (const KxDbObjectId& id : objects) {
    const KxDbObjectPointer<KxDbEntity> entity(id);
    KxGePoint3d least, most;
    // Objects that can't be opened or have no extents are skipped; when all are, the box stays
    // empty.
    if (!entity || !kxgiGetDrawableExtents(*entity, least, most)) continue;
    box.add(least);
    box.add(most);
  }
  return box;
}
