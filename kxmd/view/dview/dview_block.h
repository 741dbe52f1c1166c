#pragma once

#include "kxdb/object_id.h"

// Shows DVIEWBLOCK in the current space, as large as all that is there, and makes it when the drawing has
// none: a cube with sides of 1. Answers null when it can't be shown.
KxDbObjectId insertDviewBlockReference();
