/*
 * Keeps the mark that tells new layers from reconciled ones, and decides when the user hears of
 * them. Layers from addOwnLayer and copies passed to markBroughtLayers get their mark on arrival;
 * tellOfNewLayers later looks for unreconciled ones. Both sides ask the settings through
 * counted().
 */
#include "host/kxdb/new_layers.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/settings.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "kxdb/services.h"

namespace {

constexpr int kNone = 0, kAll = 2;  // of LAYEREVAL

// With LAYEREVALCTL at zero the drawing's own LAYEREVAL doesn't matter.
int counted(const KxDbDatabase* drawing) {
  return integerSetting(L"LAYEREVALCTL") ? integerSetting(L"LAYEREVAL", drawing) : kNone;
}

bool hasNewLayers(const KxDbDatabase& drawing) {
  const auto* layers = liveObject<KxDbSymbolTable>(drawing.symbolTableId(KxDbLayerTable::desc()));
  const KxArray<KxDbObjectId> ids = layers ? layers->recordIds() : KxArray<KxDbObjectId>();
  return std::any_of(ids.begin(), ids.end(), [](const KxDbObjectId& id) {
    return !liveObject<KxDbLayerTableRecord>(id)->isReconciled();
  });
}

}  // namespace

bool workingDrawingHasNewLayers() {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  return drawing && counted(drawing) != kNone && hasNewLayers(*drawing);
}

KxDbObjectId addOwnLayer(const KxDbDatabase& drawing, const KxString& name) {
  const KxDbObjectPointer<KxDbLayerTable> layers(drawing.symbolTableId(KxDbLayerTable::desc()),
                                                 KxDb::kForWrite);
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(new KxDbLayerTableRecord);
  layer->setName(name);
  // Where LAYEREVAL is 2, even the user's own layers count as new; otherwise they start out
  // reconciled.
  layer->setIsReconciled(counted(&drawing) != kAll);
  return layers && layers->add(layer.get()) == Kstx::eOk ? layer->objectId() : KxDbObjectId();
}

void markBroughtLayers(const KxDbIdMapping& copies) {
  for (const auto& [key, pair] : copies.pairs()) {
    // A pair that is not a clone leads to a layer that wasn't copied, so its mark stays.
    if (!pair.isCloned || pair.value.objectClass() != KxDbLayerTableRecord::desc()) continue;
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(pair.value, KxDb::kForWrite);
    if (layer && counted(layer->database()) != kNone) layer->setIsReconciled(false);
  }
}

void tellOfNewLayers(const KxDbDatabase* drawing, LayerOccasion occasion) {
  if (!drawing || drawing != kxdbHostApplicationServices()->workingDatabase()) return;
  const short occasions = integerSetting(L"LAYERNOTIFY", drawing);
  // Occasions are bits: 5 stands for Plotting and Reloading, 1 + 4. A negative value has its high
  // bits set and would match occasions nobody chose, hence the test for more than zero.
  if (occasions > 0 && (occasions & static_cast<int>(occasion)) && workingDrawingHasNewLayers())
    Host::current().drawings.onNewLayers();
}
