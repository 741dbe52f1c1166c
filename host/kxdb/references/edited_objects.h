#pragma once

#include <vector>

#include "host/kxdb/file/object_record.h"
#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class KxDbIdMapping;

// The live ones of a block in drawing order.
std::vector<KxDbObjectId> entitiesOf(KxDbObjectId block);

// Transforms copies of objects. One that can't be transformed goes, and is null.
std::vector<KxDbObjectId> placeCopies(const std::vector<KxDbObjectId>& ids, const KxDbIdMapping& mapping,
                                      const KxGeMatrix3d& transform);

// Numbers that have only been to where the block was edited, and back, are the same.
bool isNearlySame(const StoredValue& one, const StoredValue& other);

// The last one first: dimensions mostly come after what they measure, and don't outlive it then.
void eraseAll(const std::vector<KxDbObjectId>& ids);
