#pragma once

#include "kxbase/array.h"
#include "kxcore/selection_sets.h"
#include "kxdb/entity_name.h"

// The objects of a selection set, in its order.
inline KxArray<KxDbObjectId> objectsOf(const KxGdsName& set) {
  KxArray<KxDbObjectId> objects;
  int length = 0;
  kxedSSLength(set, length);
  for (int i = 0; i < length; ++i) {
    KxGdsName name;
    KxDbObjectId id;
    if (kxedSSName(set, i, name) == RTNORM && kxdbGetObjectId(id, name) == Kstx::eOk) objects.append(id);
  }
  return objects;
}
