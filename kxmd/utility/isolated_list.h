#pragma once

#include "kxbase/array.h"
#include "kxdb/object_id.h"

// The objects that a drawing hides by their own visibility, as it remembers them. Both answer false when that
// can't be written or isn't there.
bool writeIsolatedObjectList(KxDbDatabase* database, const KxArray<KxDbObjectId>& ids);
bool readIsolatedObjectList(const KxDbDatabase* database, KxArray<KxDbObjectId>& ids);
