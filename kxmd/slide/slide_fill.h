#pragma once

#include <vector>

#include "slide/slide.h"

using SlideOutline = std::vector<POINT>;

// The same area as outlines of few enough points for a reader, each with a last point above the bottom edge,
// which the format needs to mark the end.
std::vector<SlideOutline> splitFill(const KxArray<POINT>& points);
