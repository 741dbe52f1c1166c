#pragma once

#include "host/kxdb/journal.h"

// Tells the drawing's reactors what happened to an object since it was opened for writing.
void announceChanges(KxDbObjectId id);
// Tells the object's own that it is closed.
void announceClosing(KxDbObjectId id);
// Before the object goes with its drawing.
void dropReactors(const KxDbObject& object);
// Tells them that undo or redo changed an object from an earlier state.
void announceMove(KxDbObjectId id, const Journal::ObjectState& earlier);
