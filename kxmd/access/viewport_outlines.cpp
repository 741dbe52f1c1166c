#include "access/viewport_outlines.h"

#include <set>

#include "kxdb/open.h"
#include "kxdb/viewport.h"

KxArray<KxDbObjectId> withTheirOutlines(const KxArray<KxDbObjectId>& chosen) {
  KxArray<KxDbObjectId> all;
  std::set<KxDbObjectId> known;
  const auto add = [&](KxDbObjectId id) {
    if (known.insert(id).second) all.append(id);
  };
  for (const KxDbObjectId& id : chosen) {
    add(id);
    const KxDbObjectPointer<KxDbViewport> viewport(id);
    if (viewport && viewport->isNonRectClipOn()) add(viewport->nonRectClipEntityId());
  }
  return all;
}
