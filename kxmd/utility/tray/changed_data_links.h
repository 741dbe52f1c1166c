#pragma once

#include "kxbase/array.h"
#include "kxdb/imp_date.h"
#include "kxdb/object_id.h"

// The links of the current drawing that feed tables and whose files are newer than their last update, with
// the dates of the files. Answers whether any link feeds a table.
bool collectChangedDataLinks(KxArray<KxDbObjectId>& changed, KxArray<KxDbImpDate>& dates);
