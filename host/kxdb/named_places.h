#pragma once

#include "kxbase/string.h"
#include "kxdb/object.h"

class KxDbIdMapping;

// Where an object comes to stand in a table or a dictionary of another drawing: under a free name, or in none
// when the holder there is the same thing.
struct NamedPlace {
  KxString name;
  KxDbObjectId holder;
};

// Data links are the same that lead to the same cells, blocks that show the same file; everything else is the
// same by its name, or only where it is alike too, for blocks. What was copied in the same run stays apart.
NamedPlace placeAmong(const KxDbObject& owner, const KxDbObject& source, const KxString& name,
                      const KxDbIdMapping& run, bool areBlocksAlike);

// Gives an object that stands under a new name this one wherever it tells its name.
void rename(KxDbObject& object, const KxString& name);
