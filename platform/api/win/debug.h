#pragma once

#include "win/types.h"

// For a developer who watches the program.
void OutputDebugStringW(LPCWSTR text);
