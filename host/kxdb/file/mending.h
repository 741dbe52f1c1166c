#pragma once

#include <vector>

#include "kxdb/database.h"

// Makes one tree of the objects of a damaged drawing again, in which each has one owner, and gives it what
// every drawing has. Answers the objects for which there is no place any more; they are erased.
std::vector<KxDbObjectId> mendDrawing(KxDbDatabase& drawing);
