#pragma once

#include "win/types.h"

// The whole name of the running program, when no module is given. Answers its length, 0 when it is not known.
DWORD GetModuleFileNameW(HMODULE module, LPWSTR buffer, DWORD size);
