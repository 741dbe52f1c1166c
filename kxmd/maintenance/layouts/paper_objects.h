#pragma once

#include "maintenance/layouts/export_job.h"

// Whether a layer is neither off nor frozen, also not on the paper.
bool isLayerShownOnPaper(KxDbObjectId layer, const KxArray<KxDbObjectId>& frozenOnPaper);
KxArray<KxDbObjectId> layersFrozenIn(KxDbObjectId viewport);

// Makes the new drawing of what lies on the paper itself. False when that fails.
bool copyPaperObjects(ExportLayoutJob& job);
// A closed line around each viewport that is a rectangle.
void addViewportOutlines(ExportLayoutJob& job);
