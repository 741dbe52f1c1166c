#pragma once

#include "win/messages.h"

// To the window on which the user clicked with the right button, and where on the screen.
constexpr UINT WM_CONTEXTMENU = 0x007B;
