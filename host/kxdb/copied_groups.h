#pragma once

#include "kxdb/object_id.h"

class KxDbIdMapping;

// Copies of all members of a group are a group too. It gets a name by itself where its own is taken.
void groupCopies(const KxDbIdMapping& copies, KxDbObjectId owner);
