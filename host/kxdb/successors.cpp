#include "host/kxdb/successors.h"

#include <set>

#include "host/kxdb/dimensions/following.h"
#include "host/kxdb/drawings.h"
#include "kxdb/dimension_association.h"
#include "kxdb/open.h"

namespace {

using Successors = std::map<KxDbObjectId, KxDbObjectId>;

KxDbFullSubentPath replaced(const KxDbFullSubentPath& path, KxDbObjectId before, KxDbObjectId after) {
  KxArray<KxDbObjectId> ids;
  for (const KxDbObjectId& id : path.objectIds()) ids.append(id == before ? after : id);
  return KxDbFullSubentPath(ids, path.subentType(), path.subentIndex());
}

void follow(KxDbDimAssoc& association, KxDbObjectId before, KxDbObjectId after) {
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const KxDbPointRefPtr point = association.pointRef(i);
    const auto* snapped = dynamic_cast<const KxDbOsnapPointRef*>(point.get());
    if (!snapped) continue;
    KxDbOsnapPointRef changed = *snapped;
    changed.setIdPath(replaced(snapped->getIdPath(), before, after));
    changed.setIntIdPath(replaced(snapped->getIntIdPath(), before, after));
    association.setPointRef(i, &changed);
  }
}

}  // namespace

void followSuccessors(const Successors& successors) {
  std::set<KxDbObjectId> followers;
  for (const auto& [before, after] : successors) {
    const auto* old = liveObject<KxDbObject>(before);
    if (!old || after.isErased()) continue;
    for (const KxDbObjectId& follower : old->persistentReactors()) {
      const auto* known = liveObject<KxDbDimAssoc>(follower);
      if (!known || successors.contains(known->dimObjId())) continue;
      const KxDbObjectPointer<KxDbDimAssoc> association(follower, KxDb::kForWrite);
      const KxDbObjectPointer<KxDbObject> from(before, KxDb::kForWrite), to(after, KxDb::kForWrite);
      if (!association || !from || !to) continue;
      follow(*association, before, after);
      from->removePersistentReactor(follower);
      to->addPersistentReactor(follower);
      followers.insert(follower);
    }
  }
  // A drawing that isn't at hand has nobody else who does it.
  for (const KxDbObjectId& follower : followers) moveToGeometry(follower);
}
