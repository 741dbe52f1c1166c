#pragma once

#include "win/window.h"

// Opens a file or a link with what the user has for it. Above 32 it worked.
HINSTANCE ShellExecuteW(HWND owner, LPCWSTR operation, LPCWSTR file, LPCWSTR parameters, LPCWSTR folder,
                        int show);

// Whether there is such a file or folder.
BOOL PathFileExistsW(LPCWSTR path);
