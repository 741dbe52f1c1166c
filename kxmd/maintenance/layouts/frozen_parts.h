#pragma once

#include "kxdb/database.h"

// Takes out of a copied drawing what its blocks have on layers that were frozen in just the viewport through
// which it was seen. Blocks that have lost something get names which the target hasn't either, since another
// viewport may show them whole.
void leaveOutFrozenParts(KxDbDatabase& copied, const KxArray<KxDbObjectId>& frozen,
                         const KxDbDatabase& target);
