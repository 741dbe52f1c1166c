/*
 * Adjusts the scale of dimensions and leaders that change space and cuts associations between what
 * moves and what stays. A moved annotation lets go of objects outside movedIds; for other moved
 * entities, the dimensions left behind let go of them. Paragraph text needs neither.
 */
#include "maintenance/associativity/annotation_scale.h"

#include "access/object_access.h"
#include "kxdb/leader.h"
#include "kxdb/mtext.h"

namespace {

// Dimensions that stay where they are give up an entity that goes away.
void detachFromOthers(KxDbEntity& entity, const std::set<KxDbObjectId>& movedIds) {
  // A copy, since the loop takes reactors out of the entity's own list.
  const KxArray<KxDbObjectId> reactors = entity.persistentReactors();
  for (const KxDbObjectId& id : reactors) {
    const auto association = openObjectSafe<KxDbDimAssoc>(id, KxDb::kForRead);
    if (!association || movedIds.contains(association->dimObjId())) continue;
    if (kxdbUpgradeOpen(association.get()) != Kstx::eOk) continue;
    detachPointRefsFromObject(*association, entity.objectId(), true);
    entity.removePersistentReactor(id);
  }
}

}  // namespace

void scaleAnnotationByViewportFactor(KxDbEntity& entity, double factor,
                                     const std::set<KxDbObjectId>& movedIds, bool scaleLinearFactor) {
  constexpr double kZero = 1e-10;
  // Guards the divisions below; the associations are left alone too.
  if (std::abs(factor) <= kZero) return;
  if (entity.isKindOf(KxDbDimension::desc())) {
    auto& dimension = static_cast<KxDbDimension&>(entity);
    // With a factor of 0.5 a dimscale of 1 becomes 2 and a dimlfac of 1 becomes 0.5.
    dimension.setDimscale(dimension.dimscale() / factor);
    if (scaleLinearFactor) dimension.setDimlfac(dimension.dimlfac() * factor);
    detachRefsOutsideSet(dimension, movedIds);
  } else if (entity.isKindOf(KxDbLeader::desc())) {
    auto& leader = static_cast<KxDbLeader&>(entity);
    leader.setDimscale(leader.dimscale() / factor);
    detachRefsOutsideSet(leader, movedIds);
  } else if (entity.isKindOf(KxDbMLeader::desc())) {
    detachRefsOutsideSet(entity, movedIds);
  } else if (!entity.isKindOf(KxDbMText::desc())) {
    detachFromOthers(entity, movedIds);
  }
}
