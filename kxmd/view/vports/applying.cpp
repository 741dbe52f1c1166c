/*
 * Gives existing viewports other views, or divides the display or the current viewport anew. In a
 * division the current record is reused for the last place, and copies of it fill the others. The
 * returns for failure come before the current record is moved and the old ones are erased, and
 * until then AddedRecords takes the copies back. At the end the host's viewports are brought up to
 * date from the records.
 */
#include "view/vports/applying.h"

#include "access/complain.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "kxcore/documents.h"
#include "kxcore/drawing_view.h"
#include "kxcore/general_services.h"
#include "kxcore/viewports.h"
#include "view/vports/record_sets.h"
#include "view/vports/tile_views.h"
#include "view/vports/tiling.h"

namespace {

void markRecordFor3D(KxDbObjectId id, bool is3D) {
  KxEdGeneralServices* services = hostGeneralServices();
  // A null id opens nothing, so without 3D or the host's services the record stays as it is.
  const ViewportRecordPointer record(is3D && services ? id : KxDbObjectId(), KxDb::kForWrite);
  if (record) services->prepareFor3D(record.get());
}

// A copy of the viewport in another place.
bool addViewport(AddedRecords& added, const KxDbViewportTableRecord& current, const VportsRectangle& place,
                 const VportsTile* tile, bool is3D) {
  ViewportRecordPointer record(new KxDbViewportTableRecord);
  record->copyFrom(&current);
  record->setLowerLeftCorner(place.lowerLeft);
  record->setUpperRightCorner(place.upperRight);
  if (tile) applyTileToRecord(*tile, is3D, *record);
  return added.add(record, viewportActiveNameStr);
}

void applyViews(VportsConfigurationSet& set, bool is3D, const VportsTiles& tiles) {
  for (const VportsTile& tile : tiles) {
    const ViewportRecordPointer record(tile.viewportRecord, KxDb::kForWrite);
    if (!record) continue;
    // Compared while the record still has its old style, before the tile is applied.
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
    // Here false means that there are no new viewports, not that the views were refused.
    return false;
  }
  const int active = activeConfigurationIndex(set);
  if (active < 0) return false;
  const VportsConfiguration& shown = set.configurations[active];
  const KxDbObjectId currentId = findRecordByViewportNumber(shown, currentViewportNumber());
  ViewportRecordPointer current(currentId, KxDb::kForWrite);
  if (!current) return false;
  // Corners are fractions of the display, so {0, 0} to {1, 1} is all of it.
  const VportsRectangle area = division.onlyCurrentViewport
                                   ? VportsRectangle{current->lowerLeftCorner(), current->upperRightCorner()}
                                   : VportsRectangle{{0, 0}, {1, 1}};
  const KxArray<VportsRectangle> places = divideArea(area, division.viewportCount, division.arrangement, 0);
  // Dividing only the current viewport replaces no others, so the list is then empty.
  ChangedRecords replaced(division.onlyCurrentViewport ? KxArray<KxDbObjectId>() : shown.ids, currentId);
  if (places.isEmpty() || !replaced.areOpen()) return false;

  // With fewer tiles than places, the remaining viewports keep the view of the current one.
  const auto tileAt = [&](int i) { return i < tiles.length() ? &tiles[i] : nullptr; };
  const int last = places.length() - 1;
  AddedRecords added(set.database);
  // Of three places, 0 and 1 go to copies and 2 to the current record. The copies must come first,
  // while that record still has its own corners and view.
  for (int i = 0; i < last; ++i)
    if (!addViewport(added, *current, places[i], tileAt(i), is3D)) return false;
  current->setLowerLeftCorner(places[last].lowerLeft);
  current->setUpperRightCorner(places[last].upperRight);
  if (const VportsTile* tile = tileAt(last)) applyTileToRecord(*tile, is3D, *current);
  // Closed here because markRecordFor3D opens the same record for writing again.
  current.close();
  for (const KxDbObjectId& id : added.keep()) markRecordFor3D(id, is3D);
  markRecordFor3D(currentId, is3D);
  replaced.erase();
  restoreViewLayerStateAndScale(set.database, lastNamedView(tiles, places.length(), is3D));
  kxedVportTableRecords2Vports();
  return true;
}

void printTooSmallToDivide() { complain(messageText(30067, L"\n当前视口太小，无法划分")); }

void refreshCurrentView(bool regenerate) {
  CVrDocContext* context = documentViewContext();
  CVrInputCenter* view = context ? context->drawingView(true) : nullptr;
  if (view && !view->isBusy()) view->refreshView(regenerate);
}
