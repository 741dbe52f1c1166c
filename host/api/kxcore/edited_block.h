#pragma once

#include "kxdb/object_id.h"

// The definition that the user has open in the editor for blocks; null when there is none.
KxDbObjectId kxedEditedBlock();
