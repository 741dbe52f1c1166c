#pragma once

#include "kxbase/geometry.h"

// The user's coordinate system of the current drawing. All answer 5100 when there is one.
int kxedGetCurrentUCS(KxGeMatrix3d& ucsToWorld);
int kxedSetCurrentUCS(const KxGeMatrix3d& ucsToWorld);
// The one before the last that was set.
int kxedRestorePreviousUCS();
