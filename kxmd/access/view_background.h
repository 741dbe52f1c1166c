#pragma once

#include "kxdb/color.h"

// What drawings are shown on.
KxCmEntityColor viewBackgroundColor();
