#pragma once

#include "win/types.h"

DWORD GetCurrentProcessId();
DWORD GetCurrentThreadId();
// Answers the window's thread and gives its process; 0 when there is no such window.
DWORD GetWindowThreadProcessId(HWND window, DWORD* process);

struct STARTUPINFOW {
  DWORD cb = sizeof(STARTUPINFOW);
};
struct PROCESS_INFORMATION {
  HANDLE hProcess = nullptr;
  HANDLE hThread = nullptr;
};

constexpr DWORD CREATE_DEFAULT_ERROR_MODE = 0x04000000;

// Starts the program that the command line begins with, which has the terminal while it runs. Both handles
// can be waited for, and have to be closed.
BOOL CreateProcessW(LPCWSTR program, LPWSTR commandLine, void* processSecurity, void* threadSecurity,
                    BOOL inheritsHandles, DWORD options, void* environment, LPCWSTR folder,
                    STARTUPINFOW* start, PROCESS_INFORMATION* process);
