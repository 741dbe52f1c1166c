#pragma once

#include "kxbase/array.h"
#include "kxdb/object_id.h"

// Shows what was drawn so far.
void kxedFlushDisplay();
// Has the references of blocks drawn anew.
void kxedPostRegen(const KxArray<KxDbObjectId>& blocks);
