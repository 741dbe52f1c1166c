#include "host/kxdb/dimensions/following.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/named_objects.h"
#include "kxcore/print.h"
#include "kxdb/dimension_association.h"

const KxDbDimAssoc* associationOf(const KxDbEntity& entity) {
  return liveObject<KxDbDimAssoc>(entryOf(entity.extensionDictionary(), kKxDbDimAssocName));
}

void listFollowing(const KxDbEntity& entity) {
  const KxDbDimAssoc* association = associationOf(entity);
  if (!association) return;
  std::wstring points;
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i)
    if (association->pointRef(i)) points += text::format(L" %d", i + 1);
  kxutPrintf(L"  follows other objects with points%s\n", points);
}
