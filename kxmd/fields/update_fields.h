#pragma once

#include "kxbase/array.h"
#include "kxdb/object_id.h"

struct FieldCount {
  int found = 0;
  int updated = 0;  // that could be worked out
};

// Works out all fields that the objects show, those in blocks once.
FieldCount updateFieldsOfObjects(const KxArray<KxDbObjectId>& objects);

void cmdUpdatefield();
