#pragma once

#include "kxbase/array.h"
#include "kxdb/color.h"

// A colour as the bytes in which drawings of this application keep it.
KxArray<std::uint8_t> colorChunk(const KxCmColor& color);
// Leaves the colour when the bytes hold none.
void readColorChunk(const KxArray<std::uint8_t>& bytes, KxCmColor& color);
