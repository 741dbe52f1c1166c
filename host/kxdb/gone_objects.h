#pragma once

#include "kxdb/object_id.h"

// Whether an object was erased, itself or with what holds it: the block in which it was, or the reference to
// which it belongs.
bool isGone(KxDbObjectId id);
