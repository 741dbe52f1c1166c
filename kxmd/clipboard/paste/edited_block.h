#pragma once

#include "kxbase/string.h"
#include "kxdb/object_id.h"

// A block that is, or shows inside, the one that the user has open in the block editor.
struct SelfReference {
  KxString name;  // of the edited block; empty when there is no such thing
  bool isNested = false;
};
SelfReference findSelfReference(KxDbObjectId block);
