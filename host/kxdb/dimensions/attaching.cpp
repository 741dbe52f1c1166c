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
void fitToViewport(KxDbObjectId dimensionId, const KxDbOsnapPointRef& reference) {
  const auto* viewport = liveObject<KxDbViewport>(reference.getIdPath().objectIds()[0]);
  const KxDbObjectPointer<KxDbDimension> dimension(viewport ? dimensionId : KxDbObjectId(), KxDb::kForWrite);
  if (dimension && viewport->customScale() > 0)
    dimension->setDimlfac(-styleValue(*dimension, &KxDbDimStyleTableRecord::dimlfac) /
                          viewport->customScale());
}

}  // namespace

Kstx::ErrorStatus attachPoint(KxDbObjectId dimension, int point, const KxDbOsnapPointRef& reference) {
  if (reference.getIdPath().objectIds().isEmpty()) return Kstx::eInvalidInput;
  const LockedLayersOpen locked;
  fitToViewport(dimension, reference);
  const KxDbObjectPointer<KxDbDimAssoc> association = openOrAddAssociation(dimension);
  if (!association) return Kstx::eInvalidInput;
  for (const KxDbFullSubentPath* path : {&reference.getIdPath(), &reference.getIntIdPath()})
    for (const KxDbObjectId& id : path->objectIds())
      if (const KxDbObjectPointer<KxDbObject> object(id, KxDb::kForWrite); object)
        object->addPersistentReactor(association->objectId());
  return association->setPointRef(point, &reference);
}
