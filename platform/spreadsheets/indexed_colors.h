#pragma once

#include "win/gdi.h"

// A colour that a file names by its number in the usual palette.
COLORREF indexedColor(int index, COLORREF otherwise);
