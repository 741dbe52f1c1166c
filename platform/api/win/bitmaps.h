#pragma once

#include "win/gdi.h"

using HBITMAP = HGDIOBJ;
using HPALETTE = HGDIOBJ;

#pragma pack(push, 2)
struct BITMAPFILEHEADER {
  WORD bfType = 0;
  DWORD bfSize = 0;
  WORD bfReserved1 = 0;
  WORD bfReserved2 = 0;
  DWORD bfOffBits = 0;
};
#pragma pack(pop)

struct BITMAPINFOHEADER {
  DWORD biSize = 0;
  LONG biWidth = 0;
  LONG biHeight = 0;  // below 0 when the rows begin at the top
  WORD biPlanes = 0;
  WORD biBitCount = 0;
  DWORD biCompression = 0;
  DWORD biSizeImage = 0;
  LONG biXPelsPerMeter = 0;
  LONG biYPelsPerMeter = 0;
  DWORD biClrUsed = 0;
  DWORD biClrImportant = 0;
};

struct RGBQUAD {
  BYTE rgbBlue = 0;
  BYTE rgbGreen = 0;
  BYTE rgbRed = 0;
  BYTE rgbReserved = 0;
};

// The header, and after it as many colours as the depth needs.
struct BITMAPINFO {
  BITMAPINFOHEADER bmiHeader;
  RGBQUAD bmiColors[1];
};

struct BITMAP {
  LONG bmType = 0;
  LONG bmWidth = 0;
  LONG bmHeight = 0;
  LONG bmWidthBytes = 0;
  WORD bmPlanes = 1;
  WORD bmBitsPixel = 0;
  void* bmBits = nullptr;
};

constexpr DWORD BI_RGB = 0;
constexpr UINT DIB_RGB_COLORS = 0;
constexpr DWORD SRCCOPY = 0x00CC0020;

// A context of its own, which draws on the bitmap that is selected into it.
HDC CreateCompatibleDC(HDC context);
BOOL DeleteDC(HDC context);
HBITMAP CreateCompatibleBitmap(HDC context, int width, int height);
BOOL GetBitmapDescription(HBITMAP bitmap, BITMAP* description);

constexpr int COLORONCOLOR = 3;
constexpr int HALFTONE = 4;
int SetStretchBltMode(HDC context, int mode);

BOOL BitBlt(HDC to, int x, int y, int width, int height, HDC from, int fromX, int fromY, DWORD operation);
BOOL StretchBlt(HDC to, int x, int y, int width, int height, HDC from, int fromX, int fromY, int fromWidth,
                int fromHeight, DWORD operation);

// Between a bitmap and pixels as they stand in files. Each answers the number of rows.
int GetDIBits(HDC context, HBITMAP bitmap, UINT firstRow, UINT rows, void* pixels, BITMAPINFO* info,
              UINT usage);
int StretchDIBits(HDC to, int x, int y, int width, int height, int fromX, int fromY, int fromWidth,
                  int fromHeight, const void* pixels, const BITMAPINFO* info, UINT usage, DWORD operation);
int SetDIBitsToDevice(HDC to, int x, int y, DWORD width, DWORD height, int fromX, int fromY, UINT firstRow,
                      UINT rows, const void* pixels, const BITMAPINFO* info, UINT usage);

struct PALETTEENTRY {
  BYTE peRed = 0;
  BYTE peGreen = 0;
  BYTE peBlue = 0;
  BYTE peFlags = 0;
};

// The header with as many colours as it says.
struct LOGPALETTE {
  WORD palVersion = 0x300;
  WORD palNumEntries = 0;
  PALETTEENTRY palPalEntry[1];
};

// Displays show all colours, so that a palette changes none.
HPALETTE CreatePalette(const LOGPALETTE* palette);
HPALETTE SelectPalette(HDC context, HPALETTE palette, BOOL inBackground);
UINT RealizePalette(HDC context);

struct HICON__;
using HICON = HICON__*;

#define MAKEINTRESOURCEW(id) (reinterpret_cast<LPCWSTR>(static_cast<std::uintptr_t>(id)))
constexpr UINT IMAGE_BITMAP = 0;
constexpr UINT IMAGE_ICON = 1;
constexpr UINT LR_CREATEDIBSECTION = 0x2000;
// A bitmap or an icon that a library carries; null when it has none of that name.
HANDLE LoadImageW(HINSTANCE module, LPCWSTR name, UINT type, int width, int height, UINT options);
BOOL DestroyIcon(HICON icon);
constexpr UINT DST_ICON = 3;
// Draws an icon, given as the data, over the whole area.
BOOL DrawStateW(HDC context, HBRUSH brush, void* procedure, LPARAM data, WPARAM moreData, int x, int y,
                int width, int height, UINT options);
BOOL DrawIconEx(HDC context, int x, int y, HICON icon, int width, int height);
