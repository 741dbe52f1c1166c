#pragma once

#include "win/window.h"

// The area of the main window in which the drawings' windows are arranged.
LRESULT mdiClientProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
