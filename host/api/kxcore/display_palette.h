#pragma once

#include "win/gdi.h"

// The 256 colours by their index, as they are seen on a background: 7 is white on a dark one, else black.
const COLORREF* kxcmDispPalette(COLORREF background);
