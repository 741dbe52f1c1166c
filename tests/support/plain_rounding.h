#pragma once

#include <cmath>
#include <string>

#include "strings/format.h"

// For formats of the library, which round the binary fraction: a half counts as it reads in decimal digits.
inline double asItReads(double value) {
  if (value == 0) return value;
  return std::nextafter(std::stod(text::format(L"%.15g", value)), std::copysign(INFINITY, value));
}
