#pragma once

#include "kxbase/array.h"
#include "kxdb/object_id.h"

// Viewports go together with the outlines that cut them.
KxArray<KxDbObjectId> withTheirOutlines(const KxArray<KxDbObjectId>& chosen);
