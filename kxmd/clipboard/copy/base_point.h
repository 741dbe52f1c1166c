#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

// The lower or upper left corner of objects as the current view shows them, in user coordinates and, for a
// drawing, at its elevation. The origin when they have none.
KxGePoint3d selectionBasePoint(const KxDbDatabase* drawing, const KxArray<KxDbObjectId>& ids, bool isUpper);
