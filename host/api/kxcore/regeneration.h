#pragma once

#include "kxbase/array.h"
#include "kxdb/object_id.h"

// Shows what was drawn so far.
void kxedFlushDisplay();
// Has the references of blocks drawn anew.
void kxedPostRegen(const KxArray<KxDbObjectId>& blocks);
// The same for whatever follows from objects of a kind: 9 for multileader styles, 11 for blocks.
void kxedPostRegen(int kind, const KxArray<KxDbObjectId>& ids);

// Shows one entity anew: 1 as it is, 2 not at all, 3 marked and 4 without its mark.
void kxedRedraw(KxDbObjectId entity, int mode);
