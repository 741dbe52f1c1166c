#pragma once

#include "win/types.h"

DWORD GetCurrentProcessId();
// Answers the window's thread and gives its process; 0 when there is no such window.
DWORD GetWindowThreadProcessId(HWND window, DWORD* process);
