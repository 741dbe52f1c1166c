#pragma once

#include "kxbase/string.h"
#include "kxdb/object_id.h"

class KxDbBlockTableRecord;

// The drawing file that a block came from, by its name alone, since folders move. Empty when the block was
// made here, or was edited since: then nothing else holds what it shows.
KxString insertedFileOf(const KxDbBlockTableRecord& block);
void noteInsertedFile(KxDbObjectId block, const KxString& name);
