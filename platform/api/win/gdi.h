#pragma once

#include "win/types.h"

using COLORREF = DWORD;

constexpr COLORREF RGB(unsigned red, unsigned green, unsigned blue) {
  return (red & 0xFF) | (green & 0xFF) << 8 | (blue & 0xFF) << 16;
}
constexpr BYTE GetRValue(COLORREF color) { return static_cast<BYTE>(color); }
constexpr BYTE GetGValue(COLORREF color) { return static_cast<BYTE>(color >> 8); }
constexpr BYTE GetBValue(COLORREF color) { return static_cast<BYTE>(color >> 16); }

struct HDC__;
using HDC = HDC__*;

// A pen or a brush.
struct HGDIOBJ__;
using HGDIOBJ = HGDIOBJ__*;
using HPEN = HGDIOBJ;
using HBRUSH = HGDIOBJ;

constexpr int PS_SOLID = 0;

HPEN CreatePen(int style, int width, COLORREF color);
HBRUSH CreateSolidBrush(COLORREF color);
// Refuses what is selected into a device context.
BOOL DeleteObject(HGDIOBJ object);
// Answers the object of the same kind that was selected before.
HGDIOBJ SelectObject(HDC context, HGDIOBJ object);

constexpr int GM_COMPATIBLE = 1;
constexpr int GM_ADVANCED = 2;

// x' = x * eM11 + y * eM21 + eDx; y' = x * eM12 + y * eM22 + eDy.
struct XFORM {
  float eM11 = 1;
  float eM12 = 0;
  float eM21 = 0;
  float eM22 = 1;
  float eDx = 0;
  float eDy = 0;

  friend bool operator==(const XFORM&, const XFORM&) = default;
};

// Answers the mode that was set before.
int SetGraphicsMode(HDC context, int mode);
BOOL GetWorldTransform(HDC context, XFORM* transform);
// Only in the advanced mode, and not one without an inverse.
BOOL SetWorldTransform(HDC context, const XFORM* transform);

BOOL MoveToEx(HDC context, int x, int y, POINT* before);
BOOL LineTo(HDC context, int x, int y);
BOOL Polygon(HDC context, const POINT* points, int count);
COLORREF SetPixel(HDC context, int x, int y, COLORREF color);
