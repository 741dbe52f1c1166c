#pragma once

#include "win/types.h"

// A module name counts the same with and without ".dll", in any case.
HMODULE LoadLibraryW(LPCWSTR name);
HMODULE GetModuleHandleW(LPCWSTR name);
BOOL FreeLibrary(HMODULE module);

using FARPROC = void (*)();
// The name may also be a number below 65536.
FARPROC GetProcAddress(HMODULE module, const char* name);

// Copies at most size - 1 characters and a terminator; answers the number of characters copied.
int LoadStringW(HINSTANCE module, UINT id, LPWSTR buffer, int size);
