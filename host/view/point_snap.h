#pragma once

#include "kxbase/geometry.h"

// What a point that the user picks snaps to: the nearest of the points that OSMODE names, as far as the pick
// box reaches; otherwise the point itself. Of points behind each other it is the one as deep as the level.
KxGePoint3d snapped(const KxGePoint3d& picked, const KxGePoint3d* level = nullptr);
