/*
 * Works out the colours behind the indices 0 to 255 and finds the nearest index for a free colour.
 * One function computes the three parts of an index; the lookup, both palettes and the search
 * build on it, so they agree with each other.
 */
#include "kxdb/color.h"

#include <algorithm>
#include <array>

#include "kxdb/palettes.h"

namespace {

using Parts = std::array<int, 3>;

constexpr Parts kPlain[] = {{0, 0, 0},   {255, 0, 0},   {255, 255, 0},   {0, 255, 0},     {0, 255, 255},
                            {0, 0, 255}, {255, 0, 255}, {255, 255, 255}, {128, 128, 128}, {192, 192, 192}};
constexpr int kGreys[] = {51, 91, 132, 173, 214, 255};

// Ten plain colours, 24 hues in five shades of two strengths each, and six greys.
Parts partsOf(int index) {
  // Index 30 has hue 2 and shade 255. It is 2 steps from red, 6 from green and 10 from blue, which
  // gives 255, 127 and 0. Index 31 is the pale one: each part is averaged with the shade, giving
  // 255, 191 and 127. Indices outside 0 to 255 would read beyond the tables.
  if (index < 10) return kPlain[index];
  if (index >= 250) return {kGreys[index - 250], kGreys[index - 250], kGreys[index - 250]};
  constexpr int kHues = 24, kShades[] = {255, 165, 127, 76, 38};
  const int hue = index / 10 - 1, shade = kShades[index % 10 / 2];
  const bool isPale = index % 2 != 0;
  const auto part = [&](int from) {
    // The shorter way round the circle: hue 23 is 1 step from red, not 23. The added hues keep the
    // remainder from being negative.
    const int away =
        std::abs((hue - from + kHues + kHues / 2) % kHues - kHues / 2);  // in steps of 15 degrees
    const int full = shade * std::clamp(8 - away, 0, 4) / 4;
    return isPale ? (full + shade) / 2 : full;
  };
  return {part(0), part(8), part(16)};
}

}  // namespace

KxCmEntityColor KxCmEntityColor::lookUpRGB(std::uint8_t index) {
  const Parts parts = partsOf(index);
  return {kByColor, static_cast<std::uint32_t>(parts[0] << 16 | parts[1] << 8 | parts[2])};
}

namespace {

constexpr int kContrast = 7;  // white, or black where that can't be seen

struct Palette {
  explicit Palette(std::uint32_t contrast) {
    for (std::size_t i = 0; i < colors.size(); ++i) {
      const KxCmEntityColor color = KxCmEntityColor::lookUpRGB(static_cast<std::uint8_t>(i));
      // Red is in the lowest byte here, while the word of a colour has it above green and blue.
      colors[i] = color.red() | std::uint32_t{color.green()} << 8 | std::uint32_t{color.blue()} << 16;
    }
    colors[kContrast] = contrast;
  }
  std::array<std::uint32_t, 256> colors;
};

}  // namespace

const std::uint32_t* kxcmAcadDarkPalette() {
  // Built at the first call and kept until the program ends, so callers may hold the pointer but
  // don't free it.
  static const Palette palette(0xFFFFFF);
  return palette.colors.data();
}
const std::uint32_t* kxcmAcadLightPalette() {
  static const Palette palette(0);
  return palette.colors.data();
}

std::uint16_t KxCmEntityColor::colorIndex() const {
  if (isByBlock()) return 0;
  if (isByLayer()) return 256;
  if (isByACI()) return static_cast<std::uint16_t>(word_ & 0xFFFF);
  // Squared distances are enough to compare. Equal ones keep the index found first: pure red is
  // both 1 and 10, and gives 1. Index 0 is left out of the search, as it means by block.
  const auto distance = [this](int index) {
    const Parts parts = partsOf(index);
    const int byRed = parts[0] - red(), byGreen = parts[1] - green(), byBlue = parts[2] - blue();
    return byRed * byRed + byGreen * byGreen + byBlue * byBlue;
  };
  int nearest = 7;  // for black too, which is drawn as white on a dark background
  if ((word_ & 0xFFFFFF) != 0)
    for (int index = 1; index < 256; ++index)
      if (distance(index) < distance(nearest)) nearest = index;
  return static_cast<std::uint16_t>(nearest);
}
