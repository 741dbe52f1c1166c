#pragma once

#include "win/window.h"

// The main window's, which calls what other threads want to have done and leaves the keyboard to the drawing.
LRESULT mainThreadProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
