#pragma once

#include "win/types.h"

using TIMERPROC = void (*)(HWND window, UINT message, std::uintptr_t id, DWORD time);

// A timer without a window gets a number of its own, which is answered.
std::uintptr_t SetTimer(HWND window, std::uintptr_t id, UINT milliseconds, TIMERPROC callback);
BOOL KillTimer(HWND window, std::uintptr_t id);

void Sleep(DWORD milliseconds);
DWORD GetTickCount();
