#pragma once

#include "tables/overlay/shown_overlay.h"

// Row numbers beside each row that a fragment shows, column letters above its columns, and the frames around
// linked cells. While the table is edited, also the place of the selected cells in the fragment.
void buildTableIndicators(const KxDbTable& table, CTableCellDrawable& drawable, bool isEdited, int fragment);

// The same for a table that is selected as a whole. Nothing is shown of one on a layer that isn't seen.
void showIndicatorsOf(KxDbObjectId tableId, ShownOverlay& overlay);
