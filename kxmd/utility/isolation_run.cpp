#include "utility/isolation_run.h"

#include <set>

#include "access/host_access.h"
#include "access/object_access.h"
#include "access/selected_objects.h"
#include "access/shown_layer.h"
#include "access/variables.h"
#include "access/viewport_outlines.h"
#include "kxcore/general_services.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/isolation.h"
#include "kxdb/layout.h"
#include "kxdb/viewport.h"
#include "utility/isolated_list.h"

namespace {

KxDbObjectPointer<KxDbEntity> openEntity(KxDbObjectId id) {
  return openObjectSafe<KxDbEntity>(id, KxDb::kForWrite);
}

bool isLayout(const KxDbBlockTableRecord& block) {
  return block.objectId() == block.database()->modelSpaceId() || !block.getLayoutId().isNull();
}

}  // namespace

bool isOnPaper(const KxDbDatabase& database) {
  return !database.tilemode() && database.currentSpaceId() == database.paperSpaceId();
}

PaperFrames::PaperFrames(const KxDbDatabase& database) {
  const KxDbObjectPointer<KxDbLayout> layout(hostGeneralServices()->currentLayout(&database));
  if (layout && isOnPaper(database)) outlines_ = outlinesOf(layout->getViewportArray());
}

bool PaperFrames::isViewportOrClipBoundary(const KxDbEntity& entity) const {
  return entity.isKindOf(KxDbViewport::desc()) || outlines_.contains(entity.objectId());
}

IsolationRun::IsolationRun(KxDbDatabase* database)
    : database_(database), persistent_(integerVariable(L"OBJECTISOLATIONMODE").value_or(0)) {
  if (database && isOnPaper(*database)) frames_.emplace(*database);
}

bool IsolationRun::isSeenByLayer(const KxDbEntity& entity) const {
  if (!isShownByLayer(entity)) return false;
  KxEdGeneralServices* services = hostGeneralServices();
  if (database_->tilemode() || !services) return true;
  const KxDbObjectPointer<KxDbViewport> viewport(services->currentViewport(database_));
  return !viewport || !viewport->isLayerFrozenInViewport(entity.layerId());
}

bool IsolationRun::hideEntity(KxDbEntity& entity) {
  if (!database_ || entity.visibility() != KxDb::kVisible) return false;
  if (frames_ && frames_->isViewportOrClipBoundary(entity)) return false;
  if (!isSeenByLayer(entity)) return false;
  if (persistent_) return entity.setVisibility(KxDb::kInvisible) == Kstx::eOk;
  kxdbSetIsolateVisibility(&entity, kKxDbIsolateHidden, true);
  return true;
}

bool IsolationRun::remember(const KxArray<KxDbObjectId>& hidden) const {
  KxArray<KxDbObjectId> all = hidden, stored;
  readIsolatedObjectList(database_, stored);
  const std::set<KxDbObjectId> known(hidden.begin(), hidden.end());
  for (const KxDbObjectId& id : stored)
    if (!known.contains(id)) all.append(id);
  return writeIsolatedObjectList(database_, all);
}

int IsolationRun::hideSelection(const KxGdsName& set) {
  KxArray<KxDbObjectId> hidden;
  for (const KxDbObjectId& id : objectsOf(set))
    if (const auto entity = openEntity(id); entity && hideEntity(*entity)) hidden.append(id);
  if (hidden.isEmpty()) return 0;
  if (persistent_ && !remember(hidden)) {
    // Nobody would find them again.
    for (const KxDbObjectId& id : hidden)
      if (const auto entity = openEntity(id); entity) entity->setVisibility(KxDb::kVisible);
    return 0;
  }
  kxdbSetIsolateState(database_, true);
  return hidden.length();
}

// Those that can't be shown now stay in the list.
int IsolationRun::showRemembered() const {
  KxArray<KxDbObjectId> stored, left;
  readIsolatedObjectList(database_, stored);
  int shown = 0;
  for (const KxDbObjectId& id : stored) {
    if (id.isErased()) continue;
    const auto entity = openEntity(id);
    if (!entity || entity->setVisibility(KxDb::kVisible) != Kstx::eOk) {
      left.append(id);
      continue;
    }
    if (entity->xData(L"AEC_ISOLATEDOBJECTS_XDATA"))
      entity->setXData(L"AEC_ISOLATEDOBJECTS_XDATA", KxArray<KxDbXDataItem>());
    ++shown;
  }
  if (!stored.isEmpty()) writeIsolatedObjectList(database_, left);
  return shown;
}

int IsolationRun::showIsolated() const {
  int shown = 0;
  const KxDbObjectPointer<KxDbBlockTable> blocks(database_->symbolTableId(KxDbBlockTable::desc()));
  if (!blocks) return shown;
  for (const KxDbObjectId& blockId : blocks->recordIds()) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(blockId);
    if (!block || !isLayout(*block)) continue;
    for (const KxDbObjectId& id : block->entityIds()) {
      KxDbObjectPointer<KxDbEntity> entity(id);
      if (!entity || kxdbIsolateVisibility(entity.get()) != kKxDbIsolateHidden) continue;
      entity.close();
      entity = openEntity(id);
      if (!entity) continue;
      kxdbSetIsolateVisibility(entity.get(), 0, true);
      ++shown;
    }
  }
  return shown;
}

int IsolationRun::unisolateAll() {
  if (!database_) return 0;
  kxdbSetIsolateState(database_, false);
  const int remembered = showRemembered();
  return remembered + showIsolated();
}
