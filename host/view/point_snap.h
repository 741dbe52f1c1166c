#pragma once

#include "kxbase/geometry.h"

// What a point that the user picks snaps to: the nearest of the points that OSMODE names, as far as the pick
// box reaches; otherwise the point itself.
KxGePoint3d snapped(const KxGePoint3d& picked);
