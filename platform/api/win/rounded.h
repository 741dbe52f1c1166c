#pragma once

#include "win/gdi.h"
#include "win/window.h"

// Draws the outline with the pen, its corners cut off, and leaves what is inside.
BOOL RoundRect(HDC context, int left, int top, int right, int bottom, int width, int height);

// --- windows that aren't plain rectangles; how they look is logged
struct HRGN__;
using HRGN = HRGN__*;
HRGN CreateRoundRectRgn(int left, int top, int right, int bottom, int width, int height);
// The region is the window's from now on.
int SetWindowRgn(HWND window, HRGN region, BOOL redraw);

constexpr DWORD WS_EX_LAYERED = 0x00080000;
constexpr DWORD LWA_ALPHA = 2;
BOOL SetLayeredWindowAttributes(HWND window, COLORREF key, BYTE alpha, DWORD flags);
