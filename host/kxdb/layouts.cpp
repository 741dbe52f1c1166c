#include "host/kxdb/layouts.h"

#include <algorithm>
#include <set>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/new_layout.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/layout.h"
#include "kxdb/layout_manager.h"
#include "kxdb/viewport.h"

KXDB_DEFINE(KxDbPlotSettings, KxDbObject, L"PLOTSETTINGS", KXDB_PLOT_SETTINGS_MEMBERS)
KXDB_DEFINE(KxDbLayout, KxDbPlotSettings, L"LAYOUT", KXDB_LAYOUT_MEMBERS)

void KxDbPlotSettings::getPlotPaperSize(double& width, double& height) const {
  width = plotPaperSize().x;
  height = plotPaperSize().y;
}
void KxDbPlotSettings::getPlotPaperMargins(double& left, double& lower, double& right, double& upper) const {
  left = plotLowerMargins().x;
  lower = plotLowerMargins().y;
  right = plotUpperMargins().x;
  upper = plotUpperMargins().y;
}
void KxDbPlotSettings::getPlotOrigin(double& x, double& y) const {
  x = plotOrigin().x;
  y = plotOrigin().y;
}
void KxDbPlotSettings::getCustomPrintScale(double& numerator, double& denominator) const {
  numerator = customPrintScale().x;
  denominator = customPrintScale().y;
}

KxArray<KxDbObjectId> KxDbLayout::getViewportArray() const {
  KxArray<KxDbObjectId> viewports;
  if (modelType()) return viewports;
  viewports.append(overallViewport());
  const auto* paper = liveObject<KxDbBlockTableRecord>(blockTableRecordId());
  if (!paper) return viewports;
  for (const KxDbObjectId& id : paper->entityIds())
    if (liveObject<KxDbViewport>(id)) viewports.append(id);
  return viewports;
}

const KxDbLayout* layoutOf(const KxDbDatabase& database) {
  const auto* paper = liveObject<KxDbBlockTableRecord>(database.paperSpaceId());
  return paper ? liveObject<KxDbLayout>(paper->getLayoutId()) : nullptr;
}

KxDbObjectId addLayout(KxDbBlockTableRecord& block, const KxString& name, bool ofModel) {
  KxDbDatabase& database = *block.database();
  const KxDbObjectPointer<KxDbLayout> layout(new KxDbLayout);
  makeResident(&database, layout.get(), block.objectId());
  layout->setLayoutName(name);
  layout->setModelType(ofModel);
  layout->setBlockTableRecordId(block.objectId());
  block.setLayoutId(layout->objectId());
  if (ofModel) return layout->objectId();

  const KxDbObjectPointer<KxDbViewport> overall(new KxDbViewport);
  makeResident(&database, overall.get(), layout->objectId());
  layout->setOverallViewport(overall->objectId());
  double width = 0, height = 0;
  layout->getPlotPaperSize(width, height);
  overall->setLayer(database.layerZero());
  overall->setNumber(1);
  overall->setViewCenter({width / 2, height / 2});
  overall->setWidth(width);
  overall->setHeight(height);
  overall->setViewHeight(height);
  return layout->objectId();
}

void addMissingLayout(KxDbDatabase& database) {
  for (const bool ofModel : {false, true}) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(
        ofModel ? database.modelSpaceId() : database.paperSpaceId(), KxDb::kForWrite);
    if (block && !liveObject<KxDbLayout>(block->getLayoutId()))
      addLayout(*block, ofModel ? KxString(kKxDbModelLayout) : KxDbLayout().layoutName(), ofModel);
  }
}

void tieLayoutsToBlocks(const KxDbDatabase& database) {
  const auto* blocks = liveObject<KxDbSymbolTable>(database.symbolTableId(KxDbBlockTable::desc()));
  if (!blocks) return;
  for (const KxDbObjectId& id : blocks->recordIds()) {
    const auto* block = liveObject<KxDbBlockTableRecord>(id);
    const auto* known = block ? liveObject<KxDbLayout>(block->getLayoutId()) : nullptr;
    const bool isModel = id == database.modelSpaceId();
    if (!known || (known->modelType() == isModel && known->blockTableRecordId() == id)) continue;
    const KxDbObjectPointer<KxDbLayout> layout(known->objectId(), KxDb::kForWrite);
    layout->setModelType(isModel);
    layout->setBlockTableRecordId(id);
  }
}

void numberViewport(KxDbViewport& viewport, const KxDbBlockTableRecord& paper) {
  std::set<int> taken{0, 1};
  for (const KxDbObjectId& id : paper.entityIds())
    if (const auto* other = liveObject<KxDbViewport>(id); other && other != &viewport)
      taken.insert(other->number());
  if (!taken.contains(viewport.number())) return;
  int number = 2;
  while (taken.contains(number)) ++number;
  viewport.setNumber(number);
}

KxDbObjectId activeViewport(const KxDbLayout& layout) {
  return liveObject<KxDbViewport>(layout.activeViewport()) ? layout.activeViewport()
                                                           : layout.overallViewport();
}

// In a layout's viewport the user works on the model.
KxDbObjectId KxDbDatabase::currentSpaceId() const {
  const KxDbLayout* layout = tilemode() ? nullptr : layoutOf(*this);
  const bool isOnPaper = !tilemode() && (!layout || activeViewport(*layout) == layout->overallViewport());
  return isOnPaper ? paperSpaceId() : modelSpaceId();
}
