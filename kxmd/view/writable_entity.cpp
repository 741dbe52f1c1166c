#include "view/writable_entity.h"

#include "kxdb/layer.h"

namespace {

// Answers whether that changed the layer.
bool setLocked(KxDbObjectId id, bool locked) {
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(id, KxDb::kForWrite);
  return layer && layer->isLocked() != locked && layer->setIsLocked(locked) == Kstx::eOk;
}

}  // namespace

WritableEntity::WritableEntity(KxDbObjectId id) : entity_(id) {
  if (!entity_ || kxdbUpgradeOpen(entity_.get()) == Kstx::eOk) return;
  if (setLocked(entity_->layerId(), false)) unlockedLayer_ = entity_->layerId();
  if (kxdbUpgradeOpen(entity_.get()) != Kstx::eOk) entity_.close();
}

WritableEntity::~WritableEntity() {
  entity_.close();
  if (!unlockedLayer_.isNull()) setLocked(unlockedLayer_, true);
}
