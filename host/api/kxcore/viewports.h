#pragma once

#include "kxdb/object_id.h"

// Shows model space in the viewports that the current drawing's table now has.
void kxedVportTableRecords2Vports();

// The number that CVPORT has while the user works in the viewport; 0 when it isn't shown.
int kxedWinNumberFromViewportId(const KxDbObjectId& viewport);
