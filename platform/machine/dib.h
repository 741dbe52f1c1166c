#pragma once

#include "platform/machine/pixels.h"
#include "win/bitmaps.h"

// Pixels as they stand in files: rows of a multiple of four bytes, for depths up to 8 with a table of
// colours.
Pixels readDib(const BITMAPINFO& info, const BYTE* bytes);
// The table is filled with the colours that occur.
void writeDib(const Pixels& pixels, UINT firstRow, UINT rows, BITMAPINFO& info, BYTE* bytes);
