/*
 * Clones the objects of a set and hides those that were cloned; a transformation goes straight
 * into the clones, while the objects without a clone are drawn under the product of all
 * transformations so far.
 */
#include "view/dview/pak_entity.h"

#include "access/selected_objects.h"
#include "kxgi/draw.h"

PakEntity::PakEntity(const KxGdsName& set) {
  const KxArray<KxDbObjectId> objects = objectsOf(set);
  for (int i = objects.length() - 1; i >= 0; --i) add(objects[i]);
}

void PakEntity::add(KxDbObjectId id) {
  KxDbObjectPointer<KxDbEntity> source(id, KxDb::kForWrite);
  if (!source) return;
  KxDbObjectPointer<KxDbEntity> copy(static_cast<KxDbEntity*>(source->clone()));
  if (!copy) {
    sources_.push_back(std::move(source));
    return;
  }
  copy->setVisibility(KxDb::kVisible);
  copies_.push_back(std::move(copy));
  hiddenSources_.hide(*source);
}

Kstx::ErrorStatus PakEntity::transformBy(const KxGeMatrix3d& transform) {
  // The newest factor stands on the left, so it acts after the earlier ones.
  transform_ = transform * transform_;
  for (const KxDbObjectPointer<KxDbEntity>& copy : copies_) copy->transformBy(transform);
  return Kstx::eOk;
}

bool PakEntity::subWorldDraw(KxGiWorldDraw* draw) {
  KxGiGeometry& geometry = draw->geometry();
  if (slider) geometry.draw(*slider);
  for (const KxDbObjectPointer<KxDbEntity>& copy : copies_) geometry.draw(*copy);
  // Set only after the copies are drawn, as they have been moved already and would move twice.
  const KxGiModelTransform moved(geometry, transform_);
  for (const KxDbObjectPointer<KxDbEntity>& source : sources_) geometry.draw(*source);
  return true;
}
