#pragma once

#include "kxdb/view_records.h"

// The viewports that model space is shown in, in the order of their table.
KxArray<KxDbObjectId> activeViewports(const KxDbDatabase& database);
