/*
 * Finds the entities along which viewports are cut, either by themselves or added to a choice of
 * objects. Ids that can't be opened as viewports add no outline.
 */
#include "access/viewport_outlines.h"

#include "kxdb/open.h"
#include "kxdb/viewport.h"

std::set<KxDbObjectId> outlinesOf(const KxArray<KxDbObjectId>& viewports) {
  std::set<KxDbObjectId> outlines;
  for (const KxDbObjectId& id : viewports)
    if (const KxDbObjectPointer<KxDbViewport> viewport(id); viewport)
      outlines.insert(viewport->nonRectClipEntityId());
  return outlines;
}

KxArray<KxDbObjectId> withTheirOutlines(const KxArray<KxDbObjectId>& chosen) {
  KxArray<KxDbObjectId> all;
  std::set<KxDbObjectId> known;
  // An outline chosen together with its viewport is listed once, at the place where it first came
  // up.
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
