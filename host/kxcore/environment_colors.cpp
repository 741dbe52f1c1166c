#include "kxcore/environment_colors.h"

#include "kxdb/color.h"

CVrEnvironmentColors::~CVrEnvironmentColors() = default;

COLORREF kxedGetRGB(int index) {
  const KxCmEntityColor color = KxCmEntityColor::lookUpRGB(static_cast<std::uint8_t>(index));
  return RGB(color.red(), color.green(), color.blue());
}
