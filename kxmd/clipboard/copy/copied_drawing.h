#pragma once

#include <memory>

#include "kxdb/database.h"

// A drawing with copies of the objects in the user's coordinates, so that they come out the same in any
// other coordinate system. The base point has these coordinates too. None when something can't be copied.
std::unique_ptr<KxDbDatabase> makeCopiedDrawing(const KxDbDatabase& source, const KxArray<KxDbObjectId>& ids,
                                                const KxGePoint3d& basePoint);
