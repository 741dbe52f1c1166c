#pragma once

#include "win/types.h"

// What the user has set for keyboard and mouse, in milliseconds.
UINT GetDoubleClickTime();
// For all applications.
UINT GetCaretBlinkTime();
BOOL SetCaretBlinkTime(UINT milliseconds);
