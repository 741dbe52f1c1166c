#pragma once

#include "kxbase/array.h"
#include "kxdb/object_id.h"

// Those of the objects that aren't erased.
template <typename Id>
KxArray<KxDbObjectId> liveIds(const KxArray<Id>& ids) {
  KxArray<KxDbObjectId> live;
  for (const Id& id : ids)
    if (!id.isErased()) live.append(id);
  return live;
}
