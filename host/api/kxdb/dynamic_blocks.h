#pragma once

#include "kxdb/object_id.h"

// Whether references of the block can each have a shape of their own.
bool kxdbIsDynamicBlock(KxDbObjectId block);
// The block that such a reference was placed as; null for an ordinary reference.
KxDbObjectId kxdbGetDynamicBlockTableRecordId(KxDbObjectId reference);
