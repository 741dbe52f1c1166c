#pragma once

#include "win/menus.h"
#include "win/window.h"

constexpr UINT SC_CLOSE = 0xF060;

// What the user finds at a window's icon: the command that closes it. The menu goes with the window.
HMENU GetSystemMenu(HWND window, BOOL revert);
