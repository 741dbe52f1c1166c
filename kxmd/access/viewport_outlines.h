#pragma once

#include <set>

#include "kxbase/array.h"
#include "kxdb/object_id.h"

// What viewports are cut along.
std::set<KxDbObjectId> outlinesOf(const KxArray<KxDbObjectId>& viewports);

// Viewports go together with the outlines that cut them.
KxArray<KxDbObjectId> withTheirOutlines(const KxArray<KxDbObjectId>& chosen);
