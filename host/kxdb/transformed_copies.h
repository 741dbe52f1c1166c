#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxbase/status.h"
#include "kxdb/object_id.h"

// Copies objects into an owner and then transforms them all, so that what follows others finds its copy. On
// any failure there are no copies. Locked layers don't matter.
Kstx::ErrorStatus copyTransformed(const KxArray<KxDbObjectId>& ids, KxDbObjectId owner,
                                  const KxGeMatrix3d& transform, KxArray<KxDbObjectId>& copies);
