#pragma once

#include <optional>

#include "kxbase/array.h"
#include "kxdb/object_id.h"
#include "kxgs/view.h"

class KxDbDatabase;

// The objects that lie wholly inside what a view shows.
KxArray<KxDbObjectId> objectsInView(const KxGsView& view);

// Of the box around the objects; none when they have no extents.
std::optional<KxGePoint3d> middleOf(const KxArray<KxDbObjectId>& objects);

// Of all that can be seen in the drawing's current space; the origin when that is nothing.
KxGePoint3d drawingExtentsCentre(KxDbDatabase* database);
