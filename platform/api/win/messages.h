#pragma once

#include "win/types.h"

struct MSG {
  HWND hwnd = nullptr;
  UINT message = 0;
  WPARAM wParam = 0;
  LPARAM lParam = 0;
  DWORD time = 0;
  POINT pt;
};

// The same number for the same name in every process, from 0xC000 on.
UINT RegisterWindowMessageW(LPCWSTR name);
