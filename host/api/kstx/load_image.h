#pragma once

#include "win/bitmaps.h"

// An icon of the application's own, for the caller to destroy; null when it has none of the name.
HICON kstxLoadImage(const wchar_t* name, int width, int height);
