#pragma once

#include "kxdb/layer.h"
#include "kxdb/open.h"

// One that is neither off nor frozen. Single viewports may freeze it all the same.
inline bool isLayerShown(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(id);
  return !layer || (!layer->isOff() && !layer->isFrozen());
}
