#pragma once

#include "kxbase/array.h"
#include "kxdb/object_id.h"

// What can lie in a block or in the model: viewports show nothing but on the paper of a layout. Tells the
// user how many there were.
KxArray<KxDbObjectId> withoutViewports(const KxArray<KxDbObjectId>& objects);
