#include "host/kxdb/new_layers.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "kxdb/services.h"

namespace {

constexpr int kNone = 0, kAll = 2;  // of LAYEREVAL

int counted(const KxDbDatabase* drawing) {
  const Variables& variables = Host::current().variables;
  return variables.integer(L"LAYEREVALCTL") ? std::get<short>(*variables.get(L"LAYEREVAL", drawing)) : kNone;
}

bool hasNewLayers(const KxDbDatabase& drawing) {
  const auto* layers = liveObject<KxDbSymbolTable>(drawing.symbolTableId(KxDbLayerTable::desc()));
  const KxArray<KxDbObjectId> ids = layers ? layers->recordIds() : KxArray<KxDbObjectId>();
  return std::any_of(ids.begin(), ids.end(), [](const KxDbObjectId& id) {
    return !liveObject<KxDbLayerTableRecord>(id)->isReconciled();
  });
}

bool workingDrawingHasNewLayers(int, int) {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  return drawing && counted(drawing) != kNone && hasNewLayers(*drawing);
}

}  // namespace

void addReconciledLayerCallback() {
  Host::current().system.namedCallbacks.setFunction(
      L"key_ReconciledLayer", reinterpret_cast<CVrNamedCallbacks::Function>(workingDrawingHasNewLayers));
}

bool ownLayersCount() { return counted(kxdbHostApplicationServices()->workingDatabase()) == kAll; }

void markBroughtLayers(const KxDbIdMapping& copies) {
  for (const auto& [key, pair] : copies.pairs()) {
    if (!pair.isCloned || pair.value.objectClass() != KxDbLayerTableRecord::desc()) continue;
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(pair.value, KxDb::kForWrite);
    if (layer && counted(layer->database()) != kNone) layer->setIsReconciled(false);
  }
}

void tellOfNewLayers(const KxDbDatabase* drawing, LayerOccasion occasion) {
  if (!drawing || drawing != kxdbHostApplicationServices()->workingDatabase()) return;
  const short occasions = std::get<short>(*Host::current().variables.get(L"LAYERNOTIFY", drawing));
  const auto tell = Host::current().system.namedCallbacks.function(L"key_LayerNotify");
  if (tell && occasions > 0 && (occasions & static_cast<int>(occasion)) && workingDrawingHasNewLayers(0, 0))
    tell();
}
