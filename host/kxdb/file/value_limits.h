#pragma once

#include "kxdb/object.h"

// Files may hold values that no setter's caller would choose, and that can't be worked with: they are
// replaced.
void keepValuesInLimits(KxDbObjectId id);
