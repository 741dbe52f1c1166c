#pragma once

#include "kxdb/object_id.h"

class KxDbDatabase;
class KxDbIdMapping;

// Whether an object was erased, also together with the block in which it was, or with the reference to which
// it belongs.
bool isGone(KxDbObjectId id);

// An object that is cut and pasted is a new one. Fields that name the old one go on with that.

// Lets copies in another drawing remember their originals, where fields name these that stay behind.
void rememberNamedOriginals(const KxDbDatabase& source, const KxDbIdMapping& mapping);

// To be called with copies that stand in their place. Those of objects that are still there change nothing.
void takePlacesOfOriginals(const KxDbIdMapping& copies);
