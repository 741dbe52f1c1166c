#pragma once

#include "kxbase/string.h"
#include "kxdb/object_id.h"

class KxDbBlockTableRecord;

// Gives an open block a layout of its own.
KxDbObjectId addLayout(KxDbBlockTableRecord& block, const KxString& name, bool ofModel);
