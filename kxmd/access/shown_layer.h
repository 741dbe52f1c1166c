#pragma once

#include "kxdb/layer.h"
#include "kxdb/open.h"
#include "kxdb/table.h"

// Whether an entity's layer, which is neither off nor frozen, lets it be seen. Single viewports may freeze it
// all the same. A reference can show parts on other layers while its own is off.
inline bool isShownByLayer(const KxDbEntity& entity) {
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(entity.layerId());
  const bool showsOthers = entity.isKindOf(KxDbBlockReference::desc()) && !entity.isKindOf(KxDbTable::desc());
  return !layer || (!layer->isFrozen() && (showsOthers || !layer->isOff()));
}
