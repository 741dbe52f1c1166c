#pragma once

#include <cstdint>

// Of the boxes with row numbers and column letters, as the user has chosen it: red in the low byte.
std::uint32_t getTableIndicatorColor();
