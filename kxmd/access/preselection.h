#pragma once

#include "access/owned.h"
#include "kxbase/array.h"
#include "kxdb/object_id.h"

// What the user has chosen before the command; a null name when that is nothing.
SelectionSet takePreselection();
// The same for a command that uses it up: nothing stays chosen.
SelectionSet chosenBefore();

// Its objects.
KxArray<KxDbObjectId> preselectedObjects();
