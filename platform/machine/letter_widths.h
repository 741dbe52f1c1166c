#pragma once

#include "win/gdi.h"

// How far the next letter stands from this one in a font of the size 1.
double letterWidth(wchar_t letter, const LOGFONTW& font);
