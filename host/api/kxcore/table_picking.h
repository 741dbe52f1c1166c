#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

// The tables of the current space that are shown at the first of the points, or not farther from it than so
// many pixels; the last one lies on top.
bool kstxQuickSelectTables(int mode, const KxArray<KxGePoint3d>& points, KxArray<KxDbObjectId>& tables,
                           double distance, int option);
