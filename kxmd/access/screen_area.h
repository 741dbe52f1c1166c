#pragma once

#include <array>
#include <optional>

#include "win/types.h"

// Areas of the drawing view, in its pixels.

// Of the view that shows the text; none when nothing of it is seen.
std::optional<RECT> drawingViewArea();

bool contains(const RECT& area, const POINT& point);
// Whether any of a figure with four corners lies in the area.
bool touches(const RECT& area, const std::array<POINT, 4>& corners);
