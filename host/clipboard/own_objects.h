#pragma once

#include "kxbase/geometry.h"
#include "kxbase/string.h"

// Writes the objects that the user has chosen to a drawing of their own, in his coordinates. Answers its
// path, which is empty when there are none.
KxString writeChosenObjects(const KxGePoint3d& basePoint);
