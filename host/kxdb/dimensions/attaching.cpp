#include "host/kxdb/dimensions/attaching.h"

#include "host/kxdb/dimensions/style.h"
#include "host/kxdb/drawings.h"
#include "kxdb/dictionary.h"
#include "kxdb/dimension.h"
#include "kxdb/viewport.h"

namespace {

KxDbObjectPointer<KxDbDimAssoc> openOrAddAssociation(KxDbObjectId dimensionId) {
  const KxDbObjectPointer<KxDbEntity> dimension(dimensionId, KxDb::kForWrite);
  if (!dimension || dimension->createExtensionDictionary() != Kstx::eOk) return {};
  const KxDbObjectPointer<KxDbDictionary> dictionary(dimension->extensionDictionary(), KxDb::kForWrite);
  KxDbObjectId present;
  if (dictionary && dictionary->getAt(kKxDbDimAssocName, present) == Kstx::eOk)
    return KxDbObjectPointer<KxDbDimAssoc>(present, KxDb::kForWrite);
  KxDbObjectPointer<KxDbDimAssoc> association(new KxDbDimAssoc);
  if (!dictionary || dictionary->setAt(kKxDbDimAssocName, association.get()) != Kstx::eOk) return {};
  association->setDimObjId(dimensionId);
  dimension->addPersistentReactor(association->objectId());
  return association;
}

// A dimension on paper shows the lengths of the model behind a viewport.
void fitToViewport(const KxDbDimAssoc& association) {
  const KxDbViewport* viewport = viewportOf(association);
  const KxDbObjectPointer<KxDbDimension> dimension(viewport ? association.dimObjId() : KxDbObjectId(),
                                                   KxDb::kForWrite);
  if (dimension && viewport->customScale() > 0)
    dimension->setDimlfac(-styleValue(*dimension, &KxDbDimStyleTableRecord::dimlfac) /
                          viewport->customScale());
}

}  // namespace

// The first reference to something in the dimension's own space, or behind a viewport, decides.
const KxDbViewport* viewportOf(const KxDbDimAssoc& association) {
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const KxDbPointRefPtr point = association.pointRef(i);
    const auto* snapped = dynamic_cast<const KxDbOsnapPointRef*>(point.get());
    if (!snapped) continue;
    const KxArray<KxDbObjectId>& path = snapped->getIdPath().objectIds();
    if (path.length() < 2) return nullptr;
    if (const auto* viewport = liveObject<KxDbViewport>(path[0])) return viewport;
  }
  return nullptr;
}

Kstx::ErrorStatus attachPoint(KxDbObjectId dimension, int point, const KxDbOsnapPointRef& reference) {
  if (reference.getIdPath().objectIds().isEmpty()) return Kstx::eInvalidInput;
  const LockedLayersOpen locked;
  const KxDbObjectPointer<KxDbDimAssoc> association = openOrAddAssociation(dimension);
  if (!association) return Kstx::eInvalidInput;
  for (const KxDbFullSubentPath* path : {&reference.getIdPath(), &reference.getIntIdPath()})
    for (const KxDbObjectId& id : path->objectIds())
      if (const KxDbObjectPointer<KxDbObject> object(id, KxDb::kForWrite); object)
        object->addPersistentReactor(association->objectId());
  const Kstx::ErrorStatus status = association->setPointRef(point, &reference);
  if (status == Kstx::eOk) fitToViewport(*association);
  return status;
}
