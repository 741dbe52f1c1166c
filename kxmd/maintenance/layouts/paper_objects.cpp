/*
 * Starts the new drawing from what a layout shows on the paper itself, and draws rectangles where
 * its viewports were. copyPaperObjects must come first, as it creates job.targetDb;
 * addViewportOutlines then appends to the model space of that drawing. Both judge visibility by
 * the layers frozen in the overall viewport of the paper, through helpers that the flattening of
 * viewports uses as well.
 */
#include "maintenance/layouts/paper_objects.h"

#include "access/object_access.h"
#include "access/shown_layer.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"
#include "kxdb/isolation.h"
#include "kxdb/polyline.h"
#include "kxdb/viewport.h"
#include "maintenance/layouts/frozen_parts.h"
#include "maintenance/layouts/negative_factor.h"

namespace {

using Ids = KxArray<KxDbObjectId>;

bool isHidden(const KxDbEntity& entity) {
  return entity.visibility() == KxDb::kInvisible || kxdbIsolateVisibility(&entity) == kKxDbIsolateHidden;
}

Ids shownOnPaper(const ExportLayoutJob& job) {
  const Ids frozen = layersFrozenIn(job.overallViewportId);
  Ids shown;
  const KxDbObjectPointer<KxDbBlockTableRecord> paper(job.paperId);
  if (!paper) return shown;
  for (const KxDbObjectId& id : paper->entityIds()) {
    if (isIdOf<KxDbViewport>(id)) continue;
    const auto entity = openObjectSafe<KxDbEntity>(id, KxDb::kForRead);
    // An entity that can't be opened is taken along, since nothing shows that it is hidden.
    if (!entity || (!isHidden(*entity) && isShownOnPaper(*entity, frozen))) shown.append(id);
  }
  return shown;
}

std::unique_ptr<KxDbPolyline> outlineOf(const KxDbViewport& viewport, const KxDbDatabase& drawing) {
  const KxGePoint3d centre = viewport.centerPoint();
  const double x = viewport.width() / 2, y = viewport.height() / 2;
  auto outline = std::make_unique<KxDbPolyline>();
  outline->setDatabaseDefaults(&drawing);
  // Four corners are enough, because closing the polyline draws the last side.
  outline->setVertices({{{centre.x - x, centre.y - y}},
                        {{centre.x + x, centre.y - y}},
                        {{centre.x + x, centre.y + y}},
                        {{centre.x - x, centre.y + y}}});
  outline->setClosed(true);
  return outline;
}

// A copy of the viewport brings its layer and linetype along.
void takeProperties(KxDbPolyline& outline, KxDbObjectId viewport, KxDbDatabase& drawing) {
  KxDbIdMapping mapping;
  // The clone stands in model space just long enough to be read, and is erased below. If it fails,
  // the outline keeps the defaults of the drawing.
  if (kxdbDeepCloneObjects({viewport}, drawing.modelSpaceId(), mapping) != Kstx::eOk) return;
  const auto copy = openObjectSafe<KxDbEntity>(mapping.compute(viewport).value, KxDb::kForWrite);
  if (!copy) return;
  outline.setPropertiesFrom(copy.get());
  copy->erase();
}

}  // namespace

bool isShownOnPaper(const KxDbEntity& entity, const Ids& frozenOnPaper) {
  return !frozenOnPaper.contains(entity.layerId()) && isShownByLayer(entity);
}

// An empty list when the viewport can't be opened, so nothing counts as frozen then.
Ids layersFrozenIn(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbViewport> viewport(id);
  return viewport ? viewport->getFrozenLayerList() : Ids();
}

bool copyPaperObjects(ExportLayoutJob& job) {
  KxDbDatabase* made = nullptr;
  if (job.sourceDb.wblock(made, shownOnPaper(job), {}) != Kstx::eOk) return false;
  // The job owns the new drawing from here on. This has to precede leaveOutFrozenParts, which
  // looks for free block names in job.targetDb too.
  job.targetDb.reset(made);
  leaveOutFrozenParts(*made, job.overallViewportId, job);
  // What lay on the paper now lies in model space, where a negative factor would no longer count.
  // A factor of -2 becomes 2, so the dimension goes on showing the same value.
  const KxDbObjectPointer<KxDbBlockTableRecord> model(made->modelSpaceId());
  for (const KxDbObjectId& id : model->entityIds())
    if (const auto dimension = openObjectSafe<KxDbDimension>(id, KxDb::kForWrite))
      settleNegativeFactor(*dimension, true);
  return true;
}

void addViewportOutlines(ExportLayoutJob& job) {
  const Ids frozen = layersFrozenIn(job.overallViewportId);
  for (const KxDbObjectId& id : job.viewportIds) {
    const auto viewport = openObjectSafe<KxDbViewport>(id, KxDb::kForRead);
    // A viewport with a clipping outline is bounded by an entity of its own, and a rectangle
    // around it would be wrong.
    if (!viewport || viewport->isNonRectClipOn() || !isShownOnPaper(*viewport, frozen)) continue;
    std::unique_ptr<KxDbPolyline> outline = outlineOf(*viewport, *job.targetDb);
    takeProperties(*outline, id, *job.targetDb);
    // After takeProperties, which would otherwise bring back the linetype of the viewport.
    outline->setLinetype(job.targetDb->continuousLinetype());
    const KxDbObjectPointer<KxDbBlockTableRecord> model(job.targetDb->modelSpaceId(), KxDb::kForWrite);
    // Once appended, the outline belongs to the drawing and is closed, not deleted. If appending
    // fails, the unique_ptr still owns it and frees it.
    if (model && model->appendKxDbEntity(outline.get()) == Kstx::eOk) outline.release()->close();
  }
}
