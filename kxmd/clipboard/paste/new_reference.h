#pragma once

#include <memory>

#include "kxbase/array.h"
#include "kxdb/block_reference.h"

// In the user's coordinate system, and in no drawing yet.
std::unique_ptr<KxDbBlockReference> makeBlockReference(KxDbDatabase& drawing, KxDbObjectId block,
                                                       const KxGePoint3d& position);

// Gives a reference that stands in a drawing the texts that its block has definitions for.
void appendAttributesFromDefinitions(KxDbObjectId reference);

// Takes a reference apart in the current space, also on a locked layer, where the user can still draw. False
// for one that can't be: it stays, with the texts of its own that it then has.
bool explodeReference(KxDbObjectId reference, KxArray<KxDbObjectId>& parts);

// Lets the user say what they are. Without force, ATTREQ and ATTDIA decide whether he is asked.
void promptPastedAttributes(KxDbObjectId reference, bool force);

// Takes a block away that was only made to be exploded.
void dropPastedBlockDefinition(KxDbObjectId block);
