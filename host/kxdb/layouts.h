#pragma once

#include "kxdb/object_id.h"

class KxDbBlockTableRecord;
class KxDbDatabase;
class KxDbLayout;
class KxDbViewport;

// Of the drawing's paper; null when a damaged drawing has lost it.
const KxDbLayout* layoutOf(const KxDbDatabase& database);
// The one in which the user works; for the paper itself the overall one.
KxDbObjectId activeViewport(const KxDbLayout& layout);
// Drawings of earlier versions have none.
void addMissingLayout(KxDbDatabase& database);
// What a layout says of its block follows the block that has it, whatever a file says.
void tieLayoutsToBlocks(const KxDbDatabase& database);

// Gives a viewport that comes onto a layout a number of its own, from 2 on.
void numberViewport(KxDbViewport& viewport, const KxDbBlockTableRecord& paper);
