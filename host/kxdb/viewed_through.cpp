/*
 * Keeps track of the viewport through which the drawing is looked at, so that layers frozen in it
 * can be left out. The id lives in the host's drawings state: a ViewedThrough sets it and its
 * destructor puts the former one back, so nested ones must end in reverse order.
 */
#include "host/kxdb/viewed_through.h"

#include <utility>

#include "host/host.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/layouts.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxgi/replay.h"
#include "kxdb/database.h"
#include "kxdb/layout.h"
#include "kxdb/viewport.h"

static KxDbObjectId viewportInWork(const KxDbDatabase& drawing) {
  // A null id stands for no viewport; with tilemode on, no layout is asked.
  const KxDbLayout* layout = drawing.tilemode() ? nullptr : layoutOf(drawing);
  return layout ? activeViewport(*layout) : KxDbObjectId();
}

ViewedThrough::ViewedThrough(KxDbObjectId viewport)
    : before_(std::exchange(Host::current().drawings.viewedThrough, viewport)) {}
ViewedThrough::ViewedThrough(const KxDbDatabase& drawing) : ViewedThrough(viewportInWork(drawing)) {}
ViewedThrough::~ViewedThrough() { Host::current().drawings.viewedThrough = before_; }

bool isFrozenInView(KxDbObjectId layer) {
  const auto* viewport = liveObject<KxDbViewport>(Host::current().drawings.viewedThrough);
  return viewport && viewport->isLayerFrozenInViewport(layer);
}

std::vector<KxDbObjectId> shownEntities(const KxDbDatabase& database) {
  // Must live until the list is made, since isFrozenInView reads the id that it sets.
  const ViewedThrough inWork(database);
  return shownEntities(*KxDbObjectPointer<KxDbBlockTableRecord>(database.currentSpaceId()));
}
