#pragma once

#include "win/types.h"

constexpr DWORD LOCALE_USER_DEFAULT = 0x400;
constexpr DWORD LOCALE_SDECIMAL = 0xE;  // the sign before decimals; nothing else is known here

// Answers the length with the 0 at the end, or 0.
int GetLocaleInfoW(DWORD locale, DWORD type, LPWSTR text, int size);
