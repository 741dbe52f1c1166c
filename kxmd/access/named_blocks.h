#pragma once

#include "kxdb/block.h"

// Null when there is none.
KxDbObjectId findBlock(const KxDbDatabase& drawing, const KxString& name);

// A new block, open for writing; null when the drawing can't take it.
KxDbObjectPointer<KxDbBlockTableRecord> addBlock(const KxDbDatabase& drawing, const KxString& name);
