#pragma once

#include <vector>

#include "kxdb/object_id.h"

// Deletes those of the objects that are absent, and open nowhere: for when no step of the history leads back
// to them. They leave the lists that hold them, too.
void discardAbsent(const std::vector<KxDbObjectId>& ids);
