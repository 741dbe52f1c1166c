#pragma once

#include "kxdb/object_id.h"

// A new style, named after the one that the table has, whose cells look as those of the table do. Null when
// it can't be made.
KxDbObjectId makeStyleOfTable(KxDbObjectId table);
