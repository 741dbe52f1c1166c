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
// Whether all that a change makes of the objects' numbers are numbers. Tells the user when they aren't.
bool stayFinite(const KxArray<KxDbObjectId>& ids, const KxGeMatrix3d& change);
// Of the chosen objects those that may be changed; says why the others may not. What lies on a locked layer
// stays as it is, though it can be copied, and be put before or behind others.
KxArray<KxDbObjectId> changeable(const KxArray<KxDbObjectId>& chosen);
// Where a layer locks a viewport or the outline that cuts it, without the other of the two, so that both
// stay.
KxArray<KxDbObjectId> withoutTornViewports(KxArray<KxDbObjectId> chosen);
// Says why an object didn't change.
void complainOfChange(Kstx::ErrorStatus status);

// Moves the points that lie in a window, and with them whatever they give its shape.
void stretchObjects();
