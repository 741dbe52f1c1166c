#pragma once

#include "kxdb/entity.h"
#include "maintenance/layouts/export_job.h"

// Whether its layer lets an entity be seen, also on the paper.
bool isShownOnPaper(const KxDbEntity& entity, const KxArray<KxDbObjectId>& frozenOnPaper);
KxArray<KxDbObjectId> layersFrozenIn(KxDbObjectId viewport);

// Makes the new drawing of what lies on the paper itself. False when that fails.
bool copyPaperObjects(ExportLayoutJob& job);
// A closed line around each viewport that is a rectangle.
void addViewportOutlines(ExportLayoutJob& job);
