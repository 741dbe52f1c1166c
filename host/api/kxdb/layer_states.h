#pragma once

#include "kxbase/status.h"
#include "kxbase/string.h"

// How all layers were when the user gave that a name.
class KxDbLayerStateManager {
 public:
  Kstx::ErrorStatus restoreLayerState(const KxString& name);
};
