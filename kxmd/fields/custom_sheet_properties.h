#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"

// The properties that the user has added to the sheet set of the working drawing, or to the sheet that is its
// current layout. None when the drawing belongs to no sheet set.
KxArray<KxString> customSheetProperties(bool sheetSetLevel);
