#include "clipboard/drop/drag_manager.h"

CVrDragManager* getDragManager() {
  return dynamic_cast<CVrDragManager*>(
      CVrSystem::instance()->vrNamedCallbacks()->object(CVrDragManager::kName));
}
