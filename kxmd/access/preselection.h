#pragma once

#include "kxbase/array.h"
#include "kxbase/resbuf.h"
#include "kxdb/object_id.h"

// The set of what the user has chosen before the command, which the caller has to free; null when that is
// nothing.
KxGdsName takePreselection();

// Its objects.
KxArray<KxDbObjectId> preselectedObjects();
