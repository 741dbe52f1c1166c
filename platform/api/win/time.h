#pragma once

#include "win/types.h"

using TIMERPROC = void (*)(HWND window, UINT message, std::uintptr_t id, DWORD time);

// A timer without a window gets a number of its own, which is answered.
std::uintptr_t SetTimer(HWND window, std::uintptr_t id, UINT milliseconds, TIMERPROC callback);
BOOL KillTimer(HWND window, std::uintptr_t id);

// Timers that don't wait for the message loop.
constexpr UINT TIME_PERIODIC = 1;
using LPTIMECALLBACK = void (*)(UINT id, UINT, std::uintptr_t user, std::uintptr_t, std::uintptr_t);
UINT timeSetEvent(UINT milliseconds, UINT resolution, LPTIMECALLBACK callback, std::uintptr_t user,
                  UINT options);
UINT timeKillEvent(UINT id);
// The resolution in milliseconds that timers need from now on, and no longer.
UINT timeBeginPeriod(UINT milliseconds);
UINT timeEndPeriod(UINT milliseconds);

struct SYSTEMTIME {
  WORD wYear;
  WORD wMonth;
  WORD wDayOfWeek;  // from 0 for Sunday
  WORD wDay;
  WORD wHour;
  WORD wMinute;
  WORD wSecond;
  WORD wMilliseconds;
};
void GetLocalTime(SYSTEMTIME* time);

void Sleep(DWORD milliseconds);
DWORD GetTickCount();
