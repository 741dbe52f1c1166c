/*
 * Builds two tables of 256 colors on first use, which differ only in entry 7, and returns the one
 * that suits the background. The pointer stays valid until the program ends.
 */
#include "kxcore/display_palette.h"

#include <array>

#include "kxcore/environment_colors.h"

namespace {

constexpr int kForeground = 7;

std::array<COLORREF, 256> palette(COLORREF foreground) {
  std::array<COLORREF, 256> colors;
  for (int i = 0; i < 256; ++i)
    colors[static_cast<std::size_t>(i)] = i == kForeground ? foreground : kxedGetRGB(i);
  return colors;
}

}  // namespace

const COLORREF* kxcmDispPalette(COLORREF background) {
  static const auto onDark = palette(RGB(255, 255, 255)), onBright = palette(RGB(0, 0, 0));
  // The sum goes from 0 to 765; below 384 the background counts as dark.
  const int brightness = GetRValue(background) + GetGValue(background) + GetBValue(background);
  return (brightness < 3 * 128 ? onDark : onBright).data();
}
