/*
 * Gets the clip manager from the host's named callbacks; an object of another type counts as none.
 */
#include "clipboard/clip_manager.h"

ClipManager* getClipManager() {
  return dynamic_cast<ClipManager*>(CVrSystem::instance()->vrNamedCallbacks()->object(kClipManagerName));
}

bool hasClipboardDrawing() {
  const ClipManager* manager = getClipManager();
  return manager && manager->drawing();
}
