#pragma once

#include "kxbase/array.h"
#include "kxdb/object_id.h"

// Entities of one block as they lie above each other there.
KxArray<KxDbObjectId> inDrawingOrder(const KxArray<KxDbObjectId>& ids);
