#pragma once

#include <vector>

#include "kxbase/geometry.h"

// Points close together on a smooth curve that goes through some points: from each to the next a cubic, which
// bends there as the one before it does, and not at all at the ends.
std::vector<KxGePoint3d> smoothPath(std::vector<KxGePoint3d> through);
