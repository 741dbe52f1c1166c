#pragma once

#include "kxbase/geometry.h"

class KxGiDrawable;

// The smallest box around what a drawable draws; answers false when that is nothing.
bool kxgiGetDrawableExtents(KxGiDrawable& drawable, KxGePoint3d& least, KxGePoint3d& most);
