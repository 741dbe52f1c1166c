/*
 * Draws bitmaps, icons and raw pixel blocks on device contexts in memory. A bitmap holds its
 * pixels and also a list of the elements drawn on it, so copying from one context to another
 * carries over both, and blending has to look through the list to learn a colour. Raw blocks are
 * turned into Pixels first and then take the same path as bitmaps, through copy. Contexts and
 * icons are entered in the ledger when they are made and given back when they are deleted.
 */
#include "win/bitmaps.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "platform/machine/call_log.h"
#include "platform/machine/device_context.h"
#include "platform/machine/dib.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "win/alpha_blend.h"

namespace {

constexpr const wchar_t* kMemoryContext = L"memory device context";
constexpr const wchar_t* kIcon = L"icon";

// Copies a part of the pixels to a part of what the context draws on, by the nearest pixel.
void copy(HDC to, const RECT& target, const Pixels& from, const RECT& part) {
  const int width = target.right - target.left, height = target.bottom - target.top;
  if (width <= 0 || height <= 0) return;
  // Filled completely before anything is put on the target, so a context can be copied onto itself
  // even where the two areas overlap. Each target pixel looks up its source by proportion: a part
  // 2 wide stretched to 4 takes the columns 0, 0, 1, 1.
  Pixels result(width, height);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      result.at(x, y) = from.near(part.left + (part.right - part.left) * x / width,
                                  part.top + (part.bottom - part.top) * y / height);
  to->put(target, result);
}

RECT rect(int x, int y, int width, int height) { return {x, y, x + width, y + height}; }

}  // namespace

HDC CreateCompatibleDC(HDC) {
  Machine::current().ledger.take(kMemoryContext);
  return new HDC__();
}

BOOL DeleteDC(HDC context) {
  if (!context) return FALSE;
  Machine::current().ledger.give(kMemoryContext);
  delete context;
  return TRUE;
}

HBITMAP CreateCompatibleBitmap(HDC, int width, int height) {
  // Divides instead of multiplying, since width times height could overflow an int before it is
  // compared.
  if (width <= 0 || height <= 0 || height > int{kMostPixels} / width) return nullptr;
  return makeTool({.kind = HGDIOBJ__::Bitmap, .pixels = Pixels(width, height)});
}

BOOL GetBitmapDescription(HBITMAP bitmap, BITMAP* description) {
  if (!bitmap || bitmap->kind != HGDIOBJ__::Bitmap) return FALSE;
  *description = {};
  description->bmWidth = bitmap->pixels.width;
  description->bmHeight = bitmap->pixels.height;
  description->bmBitsPixel = static_cast<WORD>(bitmap->depth);
  // The bits of a row are rounded up to whole 16-bit words: 3 pixels of 24 bits are 72 bits, which
  // take 5 words or 10 bytes.
  description->bmWidthBytes = (description->bmWidth * bitmap->depth + 15) / 16 * 2;
  return TRUE;
}

// The mode is only kept and handed back; stretching takes the nearest pixel in every mode.
int SetStretchBltMode(HDC context, int mode) { return std::exchange(context->stretchMode, mode); }

BOOL BitBlt(HDC to, int x, int y, int width, int height, HDC from, int fromX, int fromY, DWORD operation) {
  return StretchBlt(to, x, y, width, height, from, fromX, fromY, width, height, operation);
}

BOOL StretchBlt(HDC to, int x, int y, int width, int height, HDC from, int fromX, int fromY, int fromWidth,
                int fromHeight, DWORD) {
  if (!to || !from || !from->bitmap) return FALSE;
  copy(to, rect(x, y, width, height), from->bitmap->pixels, rect(fromX, fromY, fromWidth, fromHeight));
  // The scales below divide by these sizes. The pixels have been dealt with by now, so this still
  // counts as success.
  if (fromWidth <= 0 || fromHeight <= 0) return TRUE;
  const double scaleX = double(width) / fromWidth, scaleY = double(height) / fromHeight;
  // Goes through a copy of the list, since both contexts may draw on the same bitmap and the list
  // could then grow during the loop.
  for (Drawn element : std::vector(from->bitmap->drawn)) {
    // One point within the part, its edges included, is enough to carry the element over. It goes
    // as a whole and isn't cut at the edge.
    const bool isInside = std::any_of(element.points.begin(), element.points.end(), [&](const auto& point) {
      return point.x >= fromX && point.x <= fromX + fromWidth && point.y >= fromY &&
             point.y <= fromY + fromHeight;
    });
    if (!isInside) continue;
    // Moves each point from the source part to the target, then to device coordinates. With fromX
    // 2, x 5 and a width that doubles, a point at 4 lands on 5 + (4 - 2) * 2 = 9.
    for (Drawn::Point& point : element.points)
      point = to->toDevice(x + (point.x - fromX) * scaleX, y + (point.y - fromY) * scaleY);
    to->add(std::move(element));
  }
  return TRUE;
}

namespace {

// With the areas that were filled on it.
COLORREF colorAt(const HGDIOBJ__& bitmap, int x, int y) {
  // Goes backwards, because what was drawn last covers what lies below it. The first area or
  // picture that holds the point decides.
  for (auto drawn = bitmap.drawn.rbegin(); drawn != bitmap.drawn.rend(); ++drawn) {
    if (drawn->points.size() < 2 || (drawn->shape != Drawn::Area && drawn->shape != Drawn::Picture)) continue;
    // The middle of the list is the opposite corner for both forms of a rectangle: index 1 of two
    // points, index 2 of four.
    const Drawn::Point &corner = drawn->points.front(), &opposite = drawn->points[drawn->points.size() / 2];
    // The right and bottom edges don't belong to the rectangle. This also keeps the divisors below
    // above zero.
    if (x < corner.x || y < corner.y || x >= opposite.x || y >= opposite.y) continue;
    return drawn->shape == Drawn::Area
               ? drawn->color
               : drawn->pixels.near(
                     static_cast<int>((x - corner.x) * drawn->pixels.width / (opposite.x - corner.x)),
                     static_cast<int>((y - corner.y) * drawn->pixels.height / (opposite.y - corner.y)));
  }
  // Nothing drawn covers the point, so the bitmap's own pixel shows.
  return bitmap.pixels.near(x, y);
}

// An alpha of 255 gives only the upper colour, 0 only the lower one. For a channel with 200 over
// 100 at alpha 128 the result is (25600 + 12700) / 255 = 150, rounded down.
COLORREF mixed(COLORREF over, COLORREF under, int alpha) {
  const auto part = [&](BYTE a, BYTE b) {
    return static_cast<unsigned>((a * alpha + b * (255 - alpha)) / 255);
  };
  return RGB(part(GetRValue(over), GetRValue(under)), part(GetGValue(over), GetGValue(under)),
             part(GetBValue(over), GetBValue(under)));
}

}  // namespace

BOOL AlphaBlend(HDC to, int x, int y, int width, int height, HDC from, int fromX, int fromY, int fromWidth,
                int fromHeight, BLENDFUNCTION how) {
  // Blending doesn't stretch: both sizes must be the same, or nothing is drawn and the caller gets
  // FALSE.
  const bool fits = to && to->bitmap && from && from->bitmap && width == fromWidth && height == fromHeight;
  if (!fits || width <= 0 || height <= 0) return FALSE;
  // Only the target goes through toDevice. The source position is used directly as a position in
  // its bitmap.
  const Drawn::Point corner = to->toDevice(x, y), opposite = to->toDevice(x + width, y + height);
  Pixels result(width, height);
  for (int row = 0; row < height; ++row)
    for (int column = 0; column < width; ++column)
      result.at(column, row) =
          mixed(colorAt(*from->bitmap, fromX + column, fromY + row),
                colorAt(*to->bitmap, static_cast<int>(corner.x) + column, static_cast<int>(corner.y) + row),
                how.SourceConstantAlpha);
  // Added as one picture after all colours have been read, so the blend sees the target as it was
  // before. The picture is of a kind that colorAt reads, so a later blend can build on this one.
  to->add({Drawn::Picture, 0, {corner, opposite}, L"", std::move(result)});
  return TRUE;
}

int GetDIBits(HDC, HBITMAP bitmap, UINT firstRow, UINT rows, void* pixels, BITMAPINFO* info, UINT) {
  const Pixels& all = bitmap->pixels;
  // Must come before the subtraction below, which is unsigned and would wrap for a first row past
  // the end. Of 10 rows, asking for 5 from row 8 gives 2.
  if (firstRow >= static_cast<UINT>(all.height)) return 0;
  rows = std::min(rows, static_cast<UINT>(all.height) - firstRow);
  info->bmiHeader.biWidth = all.width;
  // A height set by the caller stays, since in a bitmap header its sign tells the order of the
  // rows.
  if (!info->bmiHeader.biHeight) info->bmiHeader.biHeight = all.height;
  // Without a buffer only the header is filled in, which lets a caller learn the size before it
  // allocates.
  if (pixels) writeDib(all, firstRow, rows, *info, static_cast<BYTE*>(pixels));
  return static_cast<int>(rows);
}

int StretchDIBits(HDC to, int x, int y, int width, int height, int fromX, int fromY, int fromWidth,
                  int fromHeight, const void* pixels, const BITMAPINFO* info, UINT, DWORD) {
  const Pixels all = readDib(*info, static_cast<const BYTE*>(pixels));
  copy(to, rect(x, y, width, height), all, rect(fromX, fromY, fromWidth, fromHeight));
  // The answer is the height of the whole source, not of the part that was drawn.
  return all.height;
}

int SetDIBitsToDevice(HDC to, int x, int y, DWORD width, DWORD height, int fromX, int fromY, UINT, UINT rows,
                      const void* pixels, const BITMAPINFO* info, UINT) {
  const Pixels all = readDib(*info, static_cast<const BYTE*>(pixels));
  // Made signed first, as the source row comes from a subtraction. In a picture 10 high, 4 rows
  // from fromY 0 begin at row 6 from the top.
  const int w = static_cast<int>(width), h = static_cast<int>(height);
  // Here the part is counted from the bottom.
  copy(to, rect(x, y, w, h), all, rect(fromX, all.height - fromY - h, w, h));
  return static_cast<int>(rows);
}

HPALETTE CreatePalette(const LOGPALETTE*) { return makeTool({.kind = HGDIOBJ__::Palette}); }
HPALETTE SelectPalette(HDC context, HPALETTE palette, BOOL) {
  return std::exchange(context->palette, palette);
}

UINT RealizePalette(HDC) {
  CallLog& calls = Machine::current().calls;
  // Written down on each call, and the answer can be set in the log beforehand; without one, no
  // colours count as changed.
  calls.add(L"RealizePalette");
  return static_cast<UINT>(calls.answer(L"RealizePalette", 0));
}

HANDLE LoadImageW(HINSTANCE module, LPCWSTR name, UINT type, int, int, UINT) {
  Machine& machine = Machine::current();
  const Modules::Module* found = machine.modules.find(module);
  if (!found) return nullptr;
  // The name is either a number up to 0xFFFF or a pointer to text. Icons are kept by text, so
  // number 12 is looked up as "12".
  const auto id = reinterpret_cast<std::uintptr_t>(name);
  if (type == IMAGE_ICON) {
    const std::wstring called = id <= 0xFFFF ? std::to_wstring(id) : name;
    if (!found->icons.contains(called)) return nullptr;
    machine.ledger.take(kIcon);
    // Each load makes an icon of its own, which the caller must hand to DestroyIcon.
    return new HICON__{called};
  }
  const auto picture = found->bitmaps.find(static_cast<UINT>(id));
  // Bitmaps have numbers only. The cast above may cut a pointer down to a number that exists, so
  // the range is checked before the find is believed.
  if (id > 0xFFFF || picture == found->bitmaps.end()) return nullptr;
  const auto [size, color] = picture->second;
  return makeTool({.kind = HGDIOBJ__::Bitmap, .pixels = Pixels(size.cx, size.cy, color)});
}

BOOL DestroyIcon(HICON icon) {
  if (!icon) return FALSE;
  Machine::current().ledger.give(kIcon);
  delete icon;
  return TRUE;
}

BOOL DrawIconEx(HDC context, int x, int y, HICON icon, int width, int height) {
  if (!icon) return FALSE;
  // Records the icon's name in parentheses and two corners, not pixels.
  context->add({Drawn::Icon,
                0,
                {context->toDevice(x, y), context->toDevice(x + width, y + height)},
                L"(" + icon->name + L")"});
  return TRUE;
}

BOOL DrawStateW(HDC context, HBRUSH, void*, LPARAM data, WPARAM, int x, int y, int width, int height,
                UINT options) {
  // The options must be exactly DST_ICON; with another kind or a further flag nothing is drawn and
  // the answer is FALSE.
  return options == DST_ICON && DrawIconEx(context, x, y, reinterpret_cast<HICON>(data), width, height);
}
