#pragma once

#include <initializer_list>

#include "kxdb/block.h"

// Null when there is none.
KxDbObjectId findBlock(const KxDbDatabase& drawing, const KxString& name);

// A new block, open for writing; null when the drawing can't take it.
KxDbObjectPointer<KxDbBlockTableRecord> addBlock(const KxDbDatabase& drawing, const KxString& name);

// The wanted name, or one with a number behind it that no block of the drawings has.
KxString unusedBlockName(std::initializer_list<const KxDbDatabase*> drawings, const KxString& wanted);
