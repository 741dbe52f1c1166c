#pragma once

#include <cstdint>

// What the 256 colour indexes look like on a dark and on a light background: red in the low byte, then green
// and blue.
const std::uint32_t* kxcmAcadDarkPalette();
const std::uint32_t* kxcmAcadLightPalette();
