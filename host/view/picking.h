#pragma once

#include <vector>

#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

// The entity of an open drawing's current space that is drawn at a point of the user's coordinate system, or
// as close to it as the pick box reaches; null when there is none.
KxDbObjectId entityAt(const KxDbDatabase& database, const KxGePoint3d& point);
// The same down into blocks: first the block's own, and the references that show it there follow it, from the
// inside out.
std::vector<KxDbObjectId> entityPathAt(const KxDbDatabase& database, const KxGePoint3d& point);
// The same for what a viewport shows at a point of the paper; the viewport comes last.
std::vector<KxDbObjectId> modelPathAt(const KxDbDatabase& database, const KxGePoint3d& point);
