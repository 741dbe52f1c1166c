#include "clipboard/clip_manager.h"

ClipManager* getClipManager() {
  return dynamic_cast<ClipManager*>(CVrSystem::instance()->vrNamedCallbacks()->object(kClipManagerName));
}
