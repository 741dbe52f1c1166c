#pragma once

#include <algorithm>
#include <cstdlib>

#include "win/painting.h"

// Hundredths of a millimetre, the unit of pictures and objects, that a pixel of the screen takes.
inline double hundredthsPerPixel() {
  constexpr LONG kLength = 254000;
  const HDC screen = GetDC(nullptr);
  const int saved = SaveDC(screen);
  SetMapMode(screen, MM_HIMETRIC);
  POINT far{kLength, 0};
  LPtoDP(screen, &far, 1);
  RestoreDC(screen, saved);
  ReleaseDC(nullptr, screen);
  return double(kLength) / std::max<LONG>(std::abs(far.x), 1);
}
