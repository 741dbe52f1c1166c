#include "kxdb/layer_states.h"

#include "host/kxdb/new_layers.h"
#include "kxdb/database.h"
#include "kxdb/services.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

Kstx::ErrorStatus KxDbLayerStateManager::restoreLayerState(const KxString& name) {
  Machine::current().calls.add(L"restoreLayerState", L"%s", name);
  tellOfNewLayers(kxdbHostApplicationServices()->workingDatabase(), LayerOccasion::Restoring);
  return Kstx::eOk;
}

KxDbLayerStateManager* KxDbDatabase::getLayerStateManager() const {
  static KxDbLayerStateManager manager;
  return &manager;
}
