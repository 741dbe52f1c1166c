/*
 * Finds the association kept in an entity's extension dictionary, brings dimensions to their
 * geometry, and tells which points have geometry to follow. Both isFollowing and listFollowing
 * rely on followedBy, so they agree on what counts.
 */
#include "host/kxdb/dimensions/following.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/named_objects.h"
#include "kxcore/print.h"
#include "kxdb/dimension_association.h"
#include "kxdb/open.h"
#include "kxdb/viewport.h"

const KxDbDimAssoc* associationOf(const KxDbEntity& entity) {
  return liveObject<KxDbDimAssoc>(entryOf(entity.extensionDictionary(), kKxDbDimAssocName));
}

void moveToGeometry(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbDimAssoc> association(id, KxDb::kForWrite);
  if (!association || association->dimObjId().isErased()) return;
  // The watcher registered for the class may be of another kind, and then nothing is moved.
  auto* watcher = dynamic_cast<KxDbDimAssocWatcherPE*>(KxDbEvalWatcherPE::cast(association.get()));
  if (watcher) watcher->evaluate(association.get());
}

// What lies in the dimension's own space, or is seen there through a viewport; nothing when it is gone.
static std::wstring followedBy(const KxDbPointRef& reference) {
  const auto* snapped = dynamic_cast<const KxDbOsnapPointRef*>(&reference);
  // A reference of another kind can't be looked into. The question mark isn't empty, so it counts
  // as followed.
  if (!snapped) return L"?";
  // Viewports on the path are passed over: a viewport and then a line gives the line's name. A
  // path of viewports alone gives nothing.
  for (const KxDbObjectId& id : snapped->getIdPath().objectIds())
    if (const auto* entity = liveObject<KxDbEntity>(id); !entity)
      return {};
    else if (!entity->isKindOf(KxDbViewport::desc()))
      return entity->isA()->dxfName();
  return {};
}

bool isFollowing(const KxDbDimAssoc& association, int point) {
  const KxDbPointRefPtr reference = association.pointRef(point);
  return reference && !followedBy(*reference).empty();
}

void listFollowing(const KxDbEntity& entity) {
  const KxDbDimAssoc* association = associationOf(entity);
  if (!association) return;
  std::wstring points, objects;
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const KxDbPointRefPtr reference = association->pointRef(i);
    const std::wstring object = reference ? followedBy(*reference) : std::wstring();
    if (object.empty()) continue;
    // Points are counted from 1 for the user, so index 0 shows as 1.
    points += text::format(L" %d", i + 1);
    objects += (objects.empty() ? L"" : L", ") + object;
  }
  if (!points.empty()) kxutPrintf(L"  follows other objects with points%s: %s\n", points, objects);
}
