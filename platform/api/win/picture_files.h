#pragma once

#include <cstddef>

#include "win/bitmaps.h"

// A picture as a file holds it. Whoever has loaded it lets it go.
struct IPicture;
// Answers 0 for a PNG, JPEG, BMP or GIF file.
LONG OleLoadPicture(const void* file, std::size_t size, IPicture** picture);
// In hundredths of a millimetre.
SIZE PictureSize(const IPicture* picture);
// Draws the whole picture over an area. Answers 0 when it did.
LONG RenderPicture(IPicture* picture, HDC context, int x, int y, int width, int height);
void ReleasePicture(IPicture* picture);

// The same as a bitmap; null when there is none in the file.
HBITMAP LoadImageBytes(const void* file, std::size_t size);

struct ICONINFO {
  BOOL fIcon = TRUE;
  DWORD xHotspot = 0;
  DWORD yHotspot = 0;
  HBITMAP hbmMask = nullptr;
  HBITMAP hbmColor = nullptr;
};
// Copies the bitmaps.
HICON CreateIconIndirect(const ICONINFO* info);

constexpr int LOGPIXELSX = 88;
constexpr int LOGPIXELSY = 90;
int GetDeviceCaps(HDC context, int measure);
