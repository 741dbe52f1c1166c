#pragma once

#include "kxdb/object_id.h"

class KxDbIdMapping;

// Whoever copies objects for a user calls this when the copies stand in their place: they are groups as their
// originals were, and go on for those that are gone.
void keepRelations(const KxDbIdMapping& copies, KxDbObjectId owner);
