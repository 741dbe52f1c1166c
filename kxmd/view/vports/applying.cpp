#include "view/vports/applying.h"

#include "access/host_access.h"
#include "kxcore/documents.h"
#include "kxcore/drawing_view.h"
#include "kxcore/general_services.h"
#include "kxcore/viewports.h"
#include "kxdb/database.h"
#include "kxdb/layer_states.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport_data.h"
#include "view/vports/added_records.h"
#include "view/vports/tiling.h"
#include "view/vports/visual_style_names.h"

namespace {

using RecordPointer = KxDbObjectPointer<KxDbViewportTableRecord>;

void applyVisualStyle(KxDbViewportTableRecord& record, KxDbObjectId style) {
  KxEdGeneralServices* services = hostGeneralServices();
  if (style.isNull()) return;
  if (record.visualStyle() != style) record.setVisualStyle(style);
  if (!services) return;
  const int current = services->renderMode(&record), mode = renderModeForVisualStyle(style, current);
  if (mode != current) services->setRenderMode(&record, mode);
}

void applyTileToRecord(const VportsTile& tile, bool is3D, KxDbViewportTableRecord& record) {
  const std::uint32_t kind = tile.kind(is3D);
  if (isSideView(kind)) record.setUcs(static_cast<KxDb::OrthographicView>(kind));
  if (const auto direction = isometricDirection(kind)) {
    record.setViewDirection(*direction);
    record.setViewTwist(0);
  }
  if (kind == kNamedView) applyNamedView(record, tile.namedView(is3D));
  applyVisualStyle(record, tile.visualStyle);
  if (!isSideView(kind)) return;
  KxGePoint3d origin;
  KxGeVector3d x, y;
  record.getUcs(origin, x, y);
  record.setViewDirection(x.crossProduct(y));
  record.setViewTwist(0);
}

KxDbObjectId lastNamedView(const VportsTiles& tiles, int count, bool is3D) {
  KxDbObjectId last;
  for (int i = 0; i < count && i < tiles.length(); ++i)
    if (tiles[i].kind(is3D) == kNamedView) last = tiles[i].namedView(is3D);
  return last;
}

void markRecordFor3D(KxDbObjectId id, bool is3D) {
  KxEdGeneralServices* services = hostGeneralServices();
  const RecordPointer record(is3D && services ? id : KxDbObjectId(), KxDb::kForWrite);
  if (record) services->prepareFor3D(record.get());
}

// A copy of the viewport in another place.
bool addViewport(AddedRecords& added, const KxDbViewportTableRecord& current, const VportsRectangle& place,
                 const VportsTile* tile, bool is3D) {
  RecordPointer record(new KxDbViewportTableRecord);
  record->copyFrom(&current);
  record->setLowerLeftCorner(place.lowerLeft);
  record->setUpperRightCorner(place.upperRight);
  if (tile) applyTileToRecord(*tile, is3D, *record);
  return added.add(record, viewportActiveNameStr);
}

void applyViews(VportsConfigurationSet& set, bool is3D, const VportsTiles& tiles) {
  for (const VportsTile& tile : tiles) {
    const RecordPointer record(tile.viewportRecord, KxDb::kForWrite);
    if (!record) continue;
    if (!tile.visualStyle.isNull() && record->visualStyle() != tile.visualStyle)
      set.visualStyleChanged = true;
    applyTileToRecord(tile, is3D, *record);
  }
  restoreViewLayerStateAndScale(set.database, lastNamedView(tiles, tiles.length(), is3D));
  kxedVportTableRecords2Vports();
}

}  // namespace

bool applyConfiguration(VportsConfigurationSet& set, const VportsDivision& division, bool is3D,
                        const VportsTiles& tiles) {
  if (division.viewportCount == 0) {
    applyViews(set, is3D, tiles);
    return false;
  }
  const int active = activeConfigurationIndex(set);
  if (active < 0) return false;
  const VportsConfiguration& shown = set.configurations[active];
  const KxDbObjectId currentId = findRecordByViewportNumber(shown, currentViewportNumber());
  RecordPointer current(currentId, KxDb::kForWrite);
  if (!current) return false;
  const VportsRectangle area = division.onlyCurrentViewport
                                   ? VportsRectangle{current->lowerLeftCorner(), current->upperRightCorner()}
                                   : VportsRectangle{{0, 0}, {1, 1}};
  const KxArray<VportsRectangle> places = divideArea(area, division.viewportCount, division.arrangement, 0);
  if (places.isEmpty()) return false;

  const auto tileAt = [&](int i) { return i < tiles.length() ? &tiles[i] : nullptr; };
  const int last = places.length() - 1;
  AddedRecords added(set.database);
  for (int i = 0; i < last; ++i)
    if (!addViewport(added, *current, places[i], tileAt(i), is3D)) return false;
  current->setLowerLeftCorner(places[last].lowerLeft);
  current->setUpperRightCorner(places[last].upperRight);
  if (const VportsTile* tile = tileAt(last)) applyTileToRecord(*tile, is3D, *current);
  current.close();
  for (const KxDbObjectId& id : added.keep()) markRecordFor3D(id, is3D);
  markRecordFor3D(currentId, is3D);
  if (!division.onlyCurrentViewport) eraseRecords(shown.ids, currentId);
  restoreViewLayerStateAndScale(set.database, lastNamedView(tiles, places.length(), is3D));
  kxedVportTableRecords2Vports();
  return true;
}

bool applyNamedView(KxDbObject& viewport, KxDbObjectId id) {
  const auto* data = KxDbAbstractViewportData::cast(&viewport);
  if (id.isNull() || !data) return false;
  const KxDbObjectPointer<KxDbViewTableRecord> view(id);
  if (!view) return true;
  data->setView(&viewport, view.get());
  data->setUcs(&viewport, view.get());
  return true;
}

void restoreViewLayerStateAndScale(KxDbDatabase* database, KxDbObjectId id) {
  const KxDbObjectPointer<KxDbViewTableRecord> view(database ? id : KxDbObjectId());
  if (!view) return;
  if (database->tilemode() && !view->annotationScale().isEmpty())
    database->setCannoscale(view->annotationScale());
  if (!view->getLayerState().isEmpty())
    database->getLayerStateManager()->restoreLayerState(view->getLayerState());
}

void refreshCurrentView(bool regenerate) {
  CVrDocContext* context = documentViewContext();
  CVrInputCenter* view = context ? context->drawingView(true) : nullptr;
  if (view && !view->isBusy()) view->refreshView(regenerate);
}
