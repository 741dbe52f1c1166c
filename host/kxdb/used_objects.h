#pragma once

#include <vector>

#include "host/kxdb/id_set.h"

class KxDbDatabase;

// The blocks that references show, not those of the layouts.
std::vector<KxDbObjectId> plainBlocks(const KxDbDatabase& drawing);

// What anything in a drawing uses, and what its variables name. That a table or a dictionary lists an object
// is no use of it. Where doubtful ones are named, what they use themselves counts only as far as they are
// used too.
IdSet usedObjects(const KxDbDatabase& drawing, const IdSet& doubtful = {});
// The same without what only unused blocks show, of which nothing is seen.
IdSet shownObjects(const KxDbDatabase& drawing);
// The same with what OOPS would bring back.
IdSet objectsInReach(const KxDbDatabase& drawing, const IdSet& doubtful);
