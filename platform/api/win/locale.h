#pragma once

#include "win/types.h"

constexpr DWORD LOCALE_USER_DEFAULT = 0x400;
// Nothing else is known here.
constexpr DWORD LOCALE_SDECIMAL = 0xE;   // the sign before decimals
constexpr DWORD LOCALE_STHOUSAND = 0xF;  // the one between thousands

// Answers the length with the 0 at the end, or 0.
int GetLocaleInfoW(DWORD locale, DWORD type, LPWSTR text, int size);
