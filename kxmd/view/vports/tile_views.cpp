#include "view/vports/tile_views.h"

#include "access/host_access.h"
#include "kxcore/general_services.h"
#include "kxdb/database.h"
#include "kxdb/layer_states.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"
#include "kxdb/viewport_data.h"
#include "view/vports/visual_style_names.h"

namespace {

void setTwist(KxDbViewportTableRecord& record, double angle) { record.setViewTwist(angle); }
void setTwist(KxDbViewport& viewport, double angle) { viewport.setTwistAngle(angle); }

template <typename Viewport>
void chooseView(const VportsTile& tile, bool is3D, Viewport& viewport) {
  const std::uint32_t kind = tile.kind(is3D);
  if (isSideView(kind)) viewport.setUcs(static_cast<KxDb::OrthographicView>(kind));
  if (const auto direction = isometricDirection(kind)) {
    viewport.setViewDirection(*direction);
    setTwist(viewport, 0);
  }
  if (kind == kNamedView) applyNamedView(viewport, tile.namedView(is3D));
}

template <typename Viewport>
void chooseVisualStyle(KxDbObjectId style, Viewport& viewport) {
  KxEdGeneralServices* services = hostGeneralServices();
  if (style.isNull()) return;
  if (viewport.visualStyle() != style) viewport.setVisualStyle(style);
  if (!services) return;
  const int current = services->renderMode(&viewport), mode = renderModeForVisualStyle(style, current);
  if (mode != current) services->setRenderMode(&viewport, mode);
}

// A side is seen along the axes that the viewport has got for it.
template <typename Viewport>
void lookAtSide(std::uint32_t kind, Viewport& viewport) {
  if (!isSideView(kind)) return;
  KxGePoint3d origin;
  KxGeVector3d x, y;
  viewport.getUcs(origin, x, y);
  viewport.setViewDirection(x.crossProduct(y));
  setTwist(viewport, 0);
}

KxDbObjectId activeRecord(const KxDbDatabase& database) {
  const KxEdGeneralServices* services = hostGeneralServices();
  const KxDbObjectPointer<KxDbViewportTable> table(database.symbolTableId(KxDbViewportTable::desc()));
  return services && table ? services->activeRecord(table.get()) : KxDbObjectId();
}

}  // namespace

void applyTileToRecord(const VportsTile& tile, bool is3D, KxDbViewportTableRecord& record) {
  chooseView(tile, is3D, record);
  chooseVisualStyle(tile.visualStyle, record);
  lookAtSide(tile.kind(is3D), record);
}

void applyTileToViewport(const VportsTile& tile, bool is3D, KxDbViewport& viewport,
                         const KxDbDatabase* database) {
  const std::uint32_t kind = tile.kind(is3D);
  chooseView(tile, is3D, viewport);
  if (database) {
    const KxDbObjectId source = tile.viewportRecord.isNull() ? activeRecord(*database) : tile.viewportRecord;
    copyRecordSettingsToViewport(viewport, source, false, kind == kCurrentView);
  }
  chooseVisualStyle(tile.visualStyle, viewport);
  lookAtSide(kind, viewport);
}

bool copyRecordSettingsToViewport(KxDbViewport& viewport, KxDbObjectId id, bool copyVisualStyle,
                                  bool copyView) {
  KxEdGeneralServices* services = hostGeneralServices();
  const KxDbObjectPointer<KxDbViewportTableRecord> record(id);
  if (!record) return false;
  if (copyVisualStyle) {
    if (services) services->setRenderMode(&viewport, services->renderMode(record.get()));
    viewport.setVisualStyle(record->visualStyle());
  }
  if (copyView) {
    viewport.setViewDirection(record->viewDirection());
    viewport.setTwistAngle(record->viewTwist());
    viewport.setUcsPerViewport(record->isUcsSavedWithViewport());
    if (record->isUcsSavedWithViewport())
      viewport.setUcs(record->ucsOrigin(), record->ucsXAxis(), record->ucsYAxis());
  }
  viewport.setGridBoundToLimits(record->isGridBoundToLimits());
  viewport.setGridIncrements(record->gridIncrements());
  viewport.setGridMajor(record->gridMajor());
  viewport.setGridEnabled(record->gridEnabled());
  viewport.setSnapEnabled(record->snapEnabled());
  viewport.setIconAtOrigin(record->iconAtOrigin());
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

KxDbObjectId lastNamedView(const VportsTiles& tiles, int count, bool is3D) {
  KxDbObjectId last;
  for (int i = 0; i < count && i < tiles.length(); ++i)
    if (tiles[i].kind(is3D) == kNamedView) last = tiles[i].namedView(is3D);
  return last;
}
