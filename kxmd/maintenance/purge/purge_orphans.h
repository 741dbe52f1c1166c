#pragma once

#include "maintenance/purge/purge_engine.h"

// Erases the linetypes that came with DGN files and that nothing uses any more; answers how many objects that
// were.
int purgeOrphanedDgnLinetypes(KxDbDatabase* database);
void purgeOrphanedDgnData(const PurgeEngine& engine, bool verbose);
