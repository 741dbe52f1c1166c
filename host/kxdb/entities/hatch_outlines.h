#pragma once

#include <vector>

#include "kxdb/curves.h"

// Lets hatches follow the curves that they fill.
void addHatchFollowing();

// The corners of an area inside closed edges, whose arcs become short straight lines.
std::vector<KxGePoint3d> cornersAlong(const KxArray<KxDbCurvePiece>& edges);
