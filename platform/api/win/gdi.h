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

// A pen, a brush or a font.
struct HGDIOBJ__;
using HGDIOBJ = HGDIOBJ__*;
using HPEN = HGDIOBJ;
using HBRUSH = HGDIOBJ;
using HFONT = HGDIOBJ;

constexpr int PS_SOLID = 0;
constexpr int PS_DASH = 1;
constexpr int PS_DOT = 2;
constexpr int PS_DASHDOT = 3;
constexpr int PS_DASHDOTDOT = 4;
constexpr int PS_NULL = 5;
constexpr int PS_INSIDEFRAME = 6;

HPEN CreatePen(int style, int width, COLORREF color);
HBRUSH CreateSolidBrush(COLORREF color);

constexpr int FW_NORMAL = 400;
constexpr int FW_BOLD = 700;

struct LOGFONTW {
  LONG lfHeight = -12;  // below 0 the height of its characters
  LONG lfWidth = 0;
  LONG lfEscapement = 0;
  LONG lfOrientation = 0;
  LONG lfWeight = FW_NORMAL;
  BYTE lfItalic = 0;
  BYTE lfUnderline = 0;
  BYTE lfStrikeOut = 0;
  BYTE lfCharSet = 1;
  BYTE lfOutPrecision = 0;
  BYTE lfClipPrecision = 0;
  BYTE lfQuality = 0;
  BYTE lfPitchAndFamily = 0;
  WCHAR lfFaceName[32] = {};
};

HFONT CreateFontIndirectW(const LOGFONTW* font);
BOOL GetFontDescription(HFONT font, LOGFONTW* description);

constexpr int NULL_BRUSH = 5;
constexpr int HOLLOW_BRUSH = NULL_BRUSH;
constexpr int DEFAULT_GUI_FONT = 17;
// The system's own objects, which nobody deletes.
HGDIOBJ GetStockObject(int object);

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

constexpr int MM_TEXT = 1;
constexpr int MM_LOMETRIC = 2;
constexpr int MM_HIMETRIC = 3;
constexpr int MM_LOENGLISH = 4;
constexpr int MM_HIENGLISH = 5;
constexpr int MM_TWIPS = 6;
constexpr int MM_ISOTROPIC = 7;
constexpr int MM_ANISOTROPIC = 8;
// Answers the mode that was set before.
int SetMapMode(HDC context, int mode);
int GetMapMode(HDC context);
// The window, in the units of whoever draws, fills the viewport, in those of the device.
BOOL SetWindowOrgEx(HDC context, int x, int y, POINT* before);
BOOL SetWindowExtEx(HDC context, int width, int height, SIZE* before);
BOOL SetViewportOrgEx(HDC context, int x, int y, POINT* before);
BOOL SetViewportExtEx(HDC context, int width, int height, SIZE* before);
// From those units to the device's, and back.
BOOL LPtoDP(HDC context, POINT* points, int count);
BOOL DPtoLP(HDC context, POINT* points, int count);

constexpr int NULLREGION = 1;
constexpr int SIMPLEREGION = 2;
// From now on only what lies in the rectangle too is drawn. Answers what kind of area that leaves.
int IntersectClipRect(HDC context, int left, int top, int right, int bottom);

// Answers the number of what was saved, or 0.
int SaveDC(HDC context);
// To a number, or so many times back when it is below 0.
BOOL RestoreDC(HDC context, int saved);

BOOL MoveToEx(HDC context, int x, int y, POINT* before);
BOOL LineTo(HDC context, int x, int y);
BOOL Polygon(HDC context, const POINT* points, int count);
COLORREF SetPixel(HDC context, int x, int y, COLORREF color);

constexpr int COLOR_WINDOW = 5;
constexpr int COLOR_WINDOWTEXT = 8;
constexpr int COLOR_HIGHLIGHT = 13;
constexpr int COLOR_HIGHLIGHTTEXT = 14;
constexpr int COLOR_BTNFACE = 15;
constexpr int COLOR_GRAYTEXT = 17;
constexpr int COLOR_BTNTEXT = 18;
COLORREF GetSysColor(int element);
HBRUSH GetSysColorBrush(int element);

constexpr int TRANSPARENT = 1;
constexpr int OPAQUE = 2;
// Each answers what was set before.
int SetBkMode(HDC context, int mode);
COLORREF SetBkColor(HDC context, COLORREF color);
COLORREF SetTextColor(HDC context, COLORREF color);

BOOL FillRect(HDC context, const RECT* rect, HBRUSH brush);
BOOL FrameRect(HDC context, const RECT* rect, HBRUSH brush);
// With the pen, filled with the brush.
BOOL Rectangle(HDC context, int left, int top, int right, int bottom);
BOOL DrawFocusRect(HDC context, const RECT* rect);

constexpr UINT DT_LEFT = 0x0;
constexpr UINT DT_CENTER = 0x1;
constexpr UINT DT_RIGHT = 0x2;
constexpr UINT DT_VCENTER = 0x4;
constexpr UINT DT_WORDBREAK = 0x10;
constexpr UINT DT_SINGLELINE = 0x20;
constexpr UINT DT_CALCRECT = 0x400;

struct TEXTMETRICW {
  LONG tmHeight = 0;
  LONG tmAscent = 0;
  LONG tmDescent = 0;
  LONG tmAveCharWidth = 0;
  LONG tmMaxCharWidth = 0;
};

BOOL TextOutW(HDC context, int x, int y, LPCWSTR text, int length);
// Answers the text's height. A length below 0 takes the whole text.
int DrawTextW(HDC context, LPCWSTR text, int length, RECT* rect, UINT format);
BOOL GetTextExtentPoint32W(HDC context, LPCWSTR text, int length, SIZE* size);
BOOL GetTextMetricsW(HDC context, TEXTMETRICW* metrics);
