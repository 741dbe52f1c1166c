#pragma once

#include "kxdb/block.h"

// Where the drawing of an external reference is, or where it was when it isn't found.
KxString xrefFile(const KxDbBlockTableRecord& block);
