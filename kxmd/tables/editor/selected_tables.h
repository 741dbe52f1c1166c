#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

// What the user has chosen while no command runs.

KxArray<KxDbObjectId> selectedTables();
// Without those of which only cells are selected.
KxArray<KxDbObjectId> wholeSelectedTables();

// The host has this table chosen and no other object, but doesn't highlight it.
void reselectWithoutHighlight(KxDbObjectId tableId);

// By pixels, with y down. Leaves out what lies on locked layers.
void nudgeSelectedTables(const KxGeVector3d& pixels);

// Whether the user means a grip there, and not what lies below it.
bool isGripAt(const KxGePoint3d& point);

bool isOnHiddenLayer(KxDbObjectId entity);
