#pragma once

#include "maintenance/layouts/export_job.h"

// Takes out of a copied drawing what its blocks have on layers that were frozen in just the viewport through
// which it was seen. Blocks that have lost something get names of their own, since another viewport may show
// them whole.
void leaveOutFrozenParts(KxDbDatabase& copied, KxDbObjectId viewport, ExportLayoutJob& job);
