#pragma once

#include "kxbase/string.h"

// The parts of the key, in the current user's part of the registry, below which a profile keeps its settings:
// the product's own key, the key of all profiles in it, and the current one's name.
KxString kxrxProductKey();
KxString kxutProfileFileName();  // the same
KxString kxutProfileRootName();
KxString kxutCurrentProfileName();
