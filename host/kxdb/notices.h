#pragma once

#include "host/kxdb/journal.h"

// Tells the drawing's reactors what happened to an object since it was opened for writing.
void announceChanges(KxDbObjectId id);
// Tells them that undo or redo changed an object from an earlier state.
void announceMove(KxDbObjectId id, const Journal::ObjectState& earlier);
