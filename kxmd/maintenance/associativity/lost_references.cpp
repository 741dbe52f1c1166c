/*
 * Remembers the references that dimensions lose when geometry is erased, and puts them back once
 * that geometry exists again. note() stores a copy of each affected reference with its slot and
 * the point's place at that time. restore() compares these with the present state, makes a new
 * association where the old one is gone, and hands back the ids of those in use.
 */
#include "maintenance/associativity/lost_references.h"

#include <algorithm>
#include <utility>

#include "access/object_access.h"
#include "kxdb/dictionary.h"
#include "maintenance/associativity/dimension_update.h"

namespace {

bool isThere(const KxDbFullSubentPath& path) {
  const KxArray<KxDbObjectId>& ids = path.objectIds();
  // An empty path passes, so a reference without a second path can still come back.
  return std::none_of(ids.begin(), ids.end(), [](const KxDbObjectId& id) { return id.isErased(); });
}

KxDbObjectPointer<KxDbDimAssoc> openOrAddAssociation(KxDbObjectId id) {
  const auto dimension = openObjectSafe(id, KxDb::kForWrite);
  if (!dimension) return {};
  if (auto present = openDimAssocOf(*dimension)) return present;
  dimension->createExtensionDictionary();
  const auto dictionary = openObjectSafe<KxDbDictionary>(dimension->extensionDictionary(), KxDb::kForWrite);
  KxDbObjectPointer<KxDbDimAssoc> made(new KxDbDimAssoc);
  if (!dictionary || dictionary->setAt(kKxDbDimAssocName, made.get()) != Kstx::eOk) return {};
  made->setDimObjId(id);
  dimension->addPersistentReactor(made->objectId());
  return made;
}

}  // namespace

void LostReferences::note(const KxDbDimAssoc& association, KxDbObjectId erased) {
  AssocPoints points{};
  getDimAssocPoints(association, points);
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const auto reference = osnapPointRef(association, i);
    if (reference && isReferenceTo(*reference, erased))
      lost_.push_back({association.dimObjId(), i, *reference, points[static_cast<std::size_t>(i)]});
  }
}

KxArray<KxDbObjectId> LostReferences::restore() {
  KxArray<KxDbObjectId> following;
  // The exchange empties the list first, so each loss is tried once, even if its geometry is still
  // erased.
  for (const Lost& each : std::exchange(lost_, {})) {
    if (!isThere(each.reference.getIdPath()) || !isThere(each.reference.getIntIdPath())) continue;
    const auto association = openOrAddAssociation(each.dimension);
    if (!association) continue;
    AssocPoints points{};
    getDimAssocPoints(*association, points);
    // A slot that has been given another reference meanwhile is left alone.
    const bool isFree = !association->pointRef(each.point) &&
                        isSamePlace(points[static_cast<std::size_t>(each.point)], each.place);
    if (isFree) {
      association->setPointRef(each.point, &each.reference);
      followAgain(*association);
    }
    // An association made just now that got no reference is removed again here.
    if (!eraseDimAssocIfUnreferenced(*association) && !following.contains(association->objectId()))
      following.append(association->objectId());
  }
  return following;
}
