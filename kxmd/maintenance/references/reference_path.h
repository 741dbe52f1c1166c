#pragma once

#include "kxbase/array.h"
#include "kxdb/object_id.h"

// References, each inside the one after it; the last lies in the space in which the user works.
using ReferencePath = KxArray<KxDbObjectId>;

// Whether the object is a reference that can be edited in its place. An attribute gives way to its reference.
bool checkEditableReference(KxDbObjectId& id, bool skipScaleCheck, bool quiet);

// Lets the user pick one, unless he has before the command. False when he cancels.
bool selectReferencePath(ReferencePath& path);

// Whether what the references show is only turned, moved, mirrored and scaled alike in all directions.
bool checkUniformNesting(const ReferencePath& path);

// The references from this one outwards.
ReferencePath pathFrom(const ReferencePath& path, int first);
