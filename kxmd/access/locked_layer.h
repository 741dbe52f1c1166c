#pragma once

#include "kxdb/object_id.h"

// Objects on locked layers can't be edited. A block reference counts as locked with its first attribute too.
bool isOnLockedLayer(KxDbObjectId id);
bool isLayerLocked(KxDbObjectId layer);
void tellOfLockedLayer();
