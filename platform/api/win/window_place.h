/*
 * Declares how a window's place, size and stacking order change in one call, where SWP_NOSIZE,
 * SWP_NOMOVE and SWP_NOZORDER each make the matching arguments count for nothing.
 */
#pragma once

#include "win/window.h"

constexpr DWORD WS_MINIMIZE = 0x20000000;
BOOL IsIconic(HWND window);

#define HWND_NOTOPMOST (reinterpret_cast<HWND>(static_cast<std::intptr_t>(-2)))

constexpr UINT SWP_NOSIZE = 0x0001;
constexpr UINT SWP_NOMOVE = 0x0002;
constexpr UINT SWP_NOZORDER = 0x0004;
constexpr UINT SWP_NOACTIVATE = 0x0010;
constexpr UINT SWP_SHOWWINDOW = 0x0040;
BOOL SetWindowPos(HWND window, HWND after, int x, int y, int width, int height, UINT options);
