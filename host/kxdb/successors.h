#pragma once

#include <map>

#include "kxdb/object_id.h"

// Objects that are about to be erased, and what takes the place of each; null for what is gone. Dimensions
// and leaders that follow them, and stay themselves, follow their successors from now on.
void followSuccessors(const std::map<KxDbObjectId, KxDbObjectId>& successors);
