/*
 * Ties points of dimensions to the geometry they follow. attachPoints first writes each reference
 * into the association of its dimension, which is found or added in the extension dictionary, then
 * makes the associations reactors of the objects referred to, and last adapts dimensions that
 * measure behind a viewport. That step has to wait, as viewportOf reads the references that the
 * first one wrote.
 */
#include "host/kxdb/dimensions/attaching.h"

#include <map>
#include <set>

#include "host/kxdb/dimensions/users_factor.h"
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
  // An association that is there already is used again, so its other points keep their references.
  if (dictionary && dictionary->getAt(kKxDbDimAssocName, present) == Kstx::eOk)
    return KxDbObjectPointer<KxDbDimAssoc>(present, KxDb::kForWrite);
  KxDbObjectPointer<KxDbDimAssoc> association(new KxDbDimAssoc);
  if (!dictionary || dictionary->setAt(kKxDbDimAssocName, association.get()) != Kstx::eOk) return {};
  association->setDimObjId(dimensionId);
  // Only setAt gives the association the id that the reactor needs.
  dimension->addPersistentReactor(association->objectId());
  return association;
}

// A dimension on paper shows the lengths of the model behind a viewport.
void fitToViewport(const KxDbDimAssoc& association) {
  const KxDbViewport* viewport = viewportOf(association);
  const KxDbObjectPointer<KxDbDimension> dimension(viewport ? association.dimObjId() : KxDbObjectId(),
                                                   KxDb::kForWrite);
  // With a user's factor of 1 and a viewport scale of 0.02, dimlfac becomes -50.
  if (dimension && viewport->customScale() > 0)
    dimension->setDimlfac(-usersFactor(*dimension) / viewport->customScale());
}

}  // namespace

// The first reference to something in the dimension's own space, or behind a viewport, decides.
const KxDbViewport* viewportOf(const KxDbDimAssoc& association) {
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const KxDbPointRefPtr point = association.pointRef(i);
    const auto* snapped = dynamic_cast<const KxDbOsnapPointRef*>(point.get());
    if (!snapped) continue;
    const KxArray<KxDbObjectId>& path = snapped->getIdPath().objectIds();
    // A path of a single object lies in the dimension's own space, which settles it; later
    // references aren't asked.
    if (path.length() < 2) return nullptr;
    if (const auto* viewport = liveObject<KxDbViewport>(path[0])) return viewport;
  }
  return nullptr;
}

std::vector<bool> attachPoints(const std::vector<PointToAttach>& points) {
  const LockedLayersOpen locked;
  std::vector<bool> follow;
  std::set<KxDbObjectId> associations;
  std::map<KxDbObjectId, std::set<KxDbObjectId>>
      watching;  // by what they follow, which tells all when it changes
  for (const auto& [dimension, point, reference] : points) {
    const bool isThere = !reference.getIdPath().objectIds().isEmpty();
    const auto association = isThere ? openOrAddAssociation(dimension) : KxDbObjectPointer<KxDbDimAssoc>();
    // Gets one answer for each point, also for a failed one, so that answers and points share
    // their index.
    follow.push_back(association && association->setPointRef(point, &reference) == Kstx::eOk);
    if (!follow.back()) continue;
    associations.insert(association->objectId());
    for (const KxDbFullSubentPath* path : {&reference.getIdPath(), &reference.getIntIdPath()})
      for (const KxDbObjectId& id : path->objectIds()) watching[id].insert(association->objectId());
  }
  // Each followed object is opened once here, however many points refer to it.
  for (const auto& [id, all] : watching)
    if (const KxDbObjectPointer<KxDbObject> followed(id, KxDb::kForWrite); followed)
      for (const KxDbObjectId& association : all) followed->addPersistentReactor(association);
  for (const KxDbObjectId& id : associations) fitToViewport(*liveObject<KxDbDimAssoc>(id));
  return follow;
}
