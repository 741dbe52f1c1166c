#pragma once

#include "access/owned.h"
#include "kxbase/array.h"
#include "kxdb/object_id.h"

// What the user has chosen before the command; a null name when that is nothing.
SelectionSet takePreselection();

// Its objects.
KxArray<KxDbObjectId> preselectedObjects();
