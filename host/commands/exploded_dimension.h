#pragma once

#include "kxdb/object_id.h"

// How new dimensions hold together: 2 follow what they measure, 1 don't, and 0 are left as lines and texts.
short dimensionAssociativity(const KxDbDatabase& drawing);

// Leaves what draws the dimension in its place.
void explodeDimension(KxDbObjectId id);
