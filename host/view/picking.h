#pragma once

#include <vector>

#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

// The entity of the current space that lies at a point of the user coordinate system. Inside a block it is
// the block's own, and the references that show it there follow it, from the inside out. Empty when nothing
// is close enough to be meant.
std::vector<KxDbObjectId> entityPathAt(const KxDbDatabase& database, const KxGePoint3d& point);
