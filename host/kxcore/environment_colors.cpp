/*
 * Turns a color index into the color that the screen shows.
 */
#include "kxcore/environment_colors.h"

#include "kxdb/screen_color.h"

CVrEnvironmentColors::~CVrEnvironmentColors() = default;

COLORREF kxedGetRGB(int index) {
  // Only the low eight bits count: 257 is looked up as 1.
  return colorOnScreen(KxCmEntityColor::lookUpRGB(static_cast<std::uint8_t>(index)));
}
