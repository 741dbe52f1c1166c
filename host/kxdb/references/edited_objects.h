#pragma once

#include <vector>

#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class KxDbIdMapping;

// The live ones of a block in drawing order.
std::vector<KxDbObjectId> entitiesOf(KxDbObjectId block);

// Transforms copies of objects. One that can't be transformed goes, and is null.
std::vector<KxDbObjectId> placeCopies(const std::vector<KxDbObjectId>& ids, const KxDbIdMapping& mapping,
                                      const KxGeMatrix3d& transform);

// The last one first: dimensions mostly come after what they measure, and don't outlive it then.
void eraseAll(const std::vector<KxDbObjectId>& ids);
