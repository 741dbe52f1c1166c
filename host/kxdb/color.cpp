#include "kxdb/color.h"

std::uint16_t KxCmEntityColor::colorIndex() const {
  if (isByBlock()) return 0;
  if (isByLayer()) return 256;
  if (isByACI()) return static_cast<std::uint16_t>(word_ & 0xFFFF);
  constexpr std::uint16_t kPlain[] = {7, 5, 3, 4, 1, 6, 2, 7};  // by red, green and blue; black is drawn as 7
  const auto isFull = [](std::uint8_t part) { return part > 127; };
  return kPlain[isFull(red()) * 4 + isFull(green()) * 2 + isFull(blue())];
}
