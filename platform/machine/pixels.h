#pragma once

#include <algorithm>
#include <vector>

#include "win/gdi.h"

// What a picture may have, in all of its records.
constexpr std::size_t kMostPixels = 1 << 26;

// Colours in rows from the top.
struct Pixels {
  Pixels() = default;
  Pixels(int w, int h, COLORREF color = 0)
      : width(w), height(h), all(static_cast<std::size_t>(w) * static_cast<std::size_t>(h), color) {}

  COLORREF& at(int x, int y) {
    return all[static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x)];
  }
  COLORREF at(int x, int y) const { return const_cast<Pixels&>(*this).at(x, y); }
  // The one at the edge for a place outside.
  COLORREF near(int x, int y) const {
    return all.empty() ? 0 : at(std::clamp(x, 0, width - 1), std::clamp(y, 0, height - 1));
  }

  int width = 0;
  int height = 0;
  std::vector<COLORREF> all;
};
