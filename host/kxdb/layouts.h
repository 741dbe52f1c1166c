#pragma once

#include "kxbase/string.h"
#include "kxdb/object_id.h"

class KxDbBlockTableRecord;
class KxDbDatabase;
class KxDbLayout;
class KxDbViewport;

// Of the drawing's paper; null when a damaged drawing has lost it.
const KxDbLayout* layoutOf(const KxDbDatabase& database);
// The one in which the user works; for the paper itself the overall one.
KxDbObjectId activeViewport(const KxDbLayout& layout);
// Gives an open block a layout of its own.
KxDbObjectId addLayout(KxDbBlockTableRecord& block, const KxString& name, bool ofModel);
// Drawings of earlier versions lack one or the other.
void addMissingLayouts(KxDbDatabase& database);

// Gives a viewport that comes onto a layout a number of its own, from 2 on.
void numberViewport(KxDbViewport& viewport, const KxDbBlockTableRecord& paper);
