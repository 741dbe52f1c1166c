#pragma once

#include "kxbase/array.h"
#include "kxdb/object_id.h"

// All objects of a drawing, also erased ones.
KxArray<KxDbObjectId> kxdbObjectsOf(const KxDbDatabase& drawing);
