#pragma once

#include <optional>
#include <span>

#include "platform/machine/pixels.h"
#include "win/bitmaps.h"

// Pixels as they stand in files: rows of a multiple of four bytes, for depths up to 8 with a table of
// colours.
Pixels readDib(const BITMAPINFO& info, const BYTE* bytes);
// The table is filled with the colours that occur.
void writeDib(const Pixels& pixels, UINT firstRow, UINT rows, BITMAPINFO& info, BYTE* bytes);

// A bitmap that comes from anywhere, all in one, as programs copy it; none when it is damaged. Its pixels lie
// behind its header and colours unless their place is given.
std::optional<Pixels> readDib(std::span<const BYTE> bitmap, std::size_t pixelsAt = 0);
std::optional<Pixels> readBitmapFile(std::span<const BYTE> file);
std::vector<BYTE> makeDib(const Pixels& pixels);
