#include "host/kxdb/dimensions/following.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/named_objects.h"
#include "kxcore/print.h"
#include "kxdb/dimension_association.h"
#include "kxdb/viewport.h"

const KxDbDimAssoc* associationOf(const KxDbEntity& entity) {
  return liveObject<KxDbDimAssoc>(entryOf(entity.extensionDictionary(), kKxDbDimAssocName));
}

// What lies in the dimension's own space, or is seen there through a viewport.
static std::wstring followedBy(const KxDbPointRef& reference) {
  const auto* snapped = dynamic_cast<const KxDbOsnapPointRef*>(&reference);
  if (snapped)
    for (const KxDbObjectId& id : snapped->getIdPath().objectIds())
      if (id.isValid() && id.objectClass() != KxDbViewport::desc()) return id.objectClass()->dxfName();
  return L"?";
}

void listFollowing(const KxDbEntity& entity) {
  const KxDbDimAssoc* association = associationOf(entity);
  if (!association) return;
  std::wstring points, objects;
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const KxDbPointRefPtr reference = association->pointRef(i);
    if (!reference) continue;
    points += text::format(L" %d", i + 1);
    objects += (objects.empty() ? L"" : L", ") + followedBy(*reference);
  }
  if (!points.empty()) kxutPrintf(L"  follows other objects with points%s: %s\n", points, objects);
}
