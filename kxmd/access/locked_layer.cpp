#include "access/locked_layer.h"

#include "access/complain.h"
#include "access/local_message.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/layer.h"
#include "kxdb/open.h"

namespace {

bool hasLockedAttribute(const KxDbBlockReference& reference) {
  for (const KxDbObjectId id : reference.attributeIds())
    if (const KxDbObjectPointer<KxDbAttribute> first(id); first) return isLayerLocked(first->layerId());
  return false;
}

}  // namespace

bool isLayerLocked(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(id);
  return layer && layer->isLocked();
}

bool isOnLockedLayer(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbEntity> entity(id);
  if (!entity) return false;
  const auto* reference = KxDbBlockReference::cast(entity.get());
  return (reference && hasLockedAttribute(*reference)) || isLayerLocked(entity->layerId());
}

void tellOfLockedLayer() { complain(L"%s", messageText(31364, L"\n该对象在锁定的图层上。\n")); }
