#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxbase/status.h"
#include "kxdb/object_id.h"

class Commands;

// The host's own commands that move, copy and change what is drawn, or make a block of it.
void addMovingCommands(Commands& commands);

// From a base point to a second one; Enter there takes the first one itself as the way. That leads upwards
// only when its height was typed.
bool askWay(KxGeVector3d& way);
// Viewports go together with the outlines that cut them.
KxArray<KxDbObjectId> withOutlines(const KxArray<KxDbObjectId>& chosen);
// Whether all that a change makes of the objects' numbers are numbers. Tells the user when they aren't.
bool stayFinite(const KxArray<KxDbObjectId>& ids, const KxGeMatrix3d& change);
// Says why an object didn't change.
void complainOfChange(Kstx::ErrorStatus status);

// Moves the points that lie in a window, and with them whatever they give its shape.
void stretchObjects();
