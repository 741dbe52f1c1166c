#pragma once

#include "win/types.h"

// One value of an ini file: "key=value" in a section "[name]", names in any case. Copies at most size - 1
// characters and a terminator; answers the number of characters copied.
DWORD GetPrivateProfileStringW(LPCWSTR section, LPCWSTR key, LPCWSTR otherwise, LPWSTR buffer, DWORD size,
                               LPCWSTR file);
UINT GetPrivateProfileIntW(LPCWSTR section, LPCWSTR key, int otherwise, LPCWSTR file);
