#pragma once

#include "kxdb/object_id.h"

// Shows model space in the viewports that the current drawing's table now has.
void kxedVportTableRecords2Vports();

// Lets the user work in a viewport that is shown. Answers 5100, or -5001 when it can't be worked in.
int kxedSetCurrentVPort(const KxDbObjectId& viewport);

// The number that CVPORT has while the user works in the viewport; 0 when it isn't shown.
int kxedWinNumberFromViewportId(const KxDbObjectId& viewport);
