#pragma once

#include "kxdb/block.h"

// What the block shows: its own entities, or those of the drawing that it stands for.
KxArray<KxDbObjectId> blockContents(const KxDbBlockTableRecord& block);
