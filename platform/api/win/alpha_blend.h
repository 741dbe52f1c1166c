#pragma once

#include "win/gdi.h"

constexpr BYTE AC_SRC_OVER = 0;
struct BLENDFUNCTION {
  BYTE BlendOp = AC_SRC_OVER;
  BYTE BlendFlags = 0;
  BYTE SourceConstantAlpha = 255;  // how much of the source is seen
  BYTE AlphaFormat = 0;
};
// Lays one bitmap over another, which shines through. Both parts have the same size.
BOOL AlphaBlend(HDC to, int x, int y, int width, int height, HDC from, int fromX, int fromY, int fromWidth,
                int fromHeight, BLENDFUNCTION how);
