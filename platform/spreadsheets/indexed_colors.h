#pragma once

#include <string_view>

#include "win/gdi.h"

// A colour that a file names by its number in the usual palette.
COLORREF indexedColor(int index, COLORREF otherwise);
// One that it writes with six digits at the end, such as "#FF8000".
COLORREF writtenColor(std::string_view code, COLORREF otherwise);
