#pragma once

#include "win/gdi.h"

// Whether it is as wide as it is high, like those of Chinese.
bool isSquare(wchar_t letter);
// How far the next letter stands from this one in a font of the size 1.
double letterWidth(wchar_t letter, const LOGFONTW& font);
