/*
 * Turns bitmaps in memory into Pixels and back. Reading joins the header, the colour table and the
 * pixel bytes into one block and hands it to the readDib that takes a whole bitmap. Writing fills
 * the caller's rows and gathers the colour table from the pixels as it meets them. Both measure
 * rows and tables with the same two helpers.
 */
#include "platform/machine/dib.h"

#include <cstdlib>
#include <cstring>

namespace {

std::size_t rowSize(const BITMAPINFOHEADER& header) {
  // Rounds the bits of a row up to whole units of 32: three pixels of 24 bits are 72 bits, and (72
  // + 31) / 32 * 4 gives 12 bytes.
  return (static_cast<std::size_t>(header.biWidth) * header.biBitCount + 31) / 32 * 4;
}

std::size_t colorCount(const BITMAPINFOHEADER& header) {
  // A biClrUsed of 0 stands for the full table, so 4 bits give 16 colours.
  return header.biBitCount > 8 ? 0
         : header.biClrUsed    ? header.biClrUsed
                               : std::size_t{1} << header.biBitCount;
}

// The table lies behind the header, longer than its type says.
BYTE* tableOf(BITMAPINFO& info) { return reinterpret_cast<BYTE*>(&info) + sizeof(BITMAPINFOHEADER); }

}  // namespace

Pixels readDib(const BITMAPINFO& info, const BYTE* bytes) {
  const BITMAPINFOHEADER& header = info.bmiHeader;
  const auto* start = reinterpret_cast<const BYTE*>(&info);
  std::vector<BYTE> all(start, start + sizeof header + colorCount(header) * sizeof(RGBQUAD));
  const std::size_t pixelsAt = all.size();
  // The height may be negative, which tells the order of the rows and not their number.
  all.insert(all.end(), bytes, bytes + rowSize(header) * static_cast<std::size_t>(std::abs(header.biHeight)));
  return readDib(all, pixelsAt).value_or(Pixels());
}

void writeDib(const Pixels& pixels, UINT firstRow, UINT rows, BITMAPINFO& info, BYTE* bytes) {
  const BITMAPINFOHEADER& header = info.bmiHeader;
  const unsigned bits = header.biBitCount;
  std::vector<COLORREF> table;
  std::memset(bytes, 0, rowSize(header) * rows);
  for (UINT i = 0; i < rows; ++i) {
    const int row = static_cast<int>(firstRow + i);
    BYTE* to = bytes + i * rowSize(header);
    for (int x = 0; x < pixels.width; ++x) {
      // With a negative height row 0 is the top one, otherwise the bottom one.
      const COLORREF color = pixels.at(x, header.biHeight < 0 ? row : pixels.height - 1 - row);
      const auto at = static_cast<std::size_t>(x);
      if (bits > 8) {
        BYTE* pixel = to + at * (bits / 8);
        pixel[0] = GetBValue(color);
        pixel[1] = GetGValue(color);
        if (bits > 16) pixel[2] = GetRValue(color);
        continue;
      }
      std::size_t index =
          static_cast<std::size_t>(std::find(table.begin(), table.end(), color) - table.begin());
      if (index == table.size() && index < colorCount(header)) table.push_back(color);
      // Once the table is full, a colour that isn't in it gets the last entry.
      index = std::min(index, colorCount(header) - 1);
      // The first pixel takes the highest bits: with 4 bits, x = 0 is shifted by 4 and x = 1 by 0,
      // both in byte 0. Since the bits are only added, the rows have to be cleared beforehand.
      to[at * bits / 8] |= static_cast<BYTE>(index << (8 - bits - at * bits % 8));
    }
  }
  for (std::size_t i = 0; i < table.size(); ++i) {
    const RGBQUAD color{GetBValue(table[i]), GetGValue(table[i]), GetRValue(table[i]), 0};
    std::memcpy(tableOf(info) + i * sizeof color, &color, sizeof color);
  }
}
