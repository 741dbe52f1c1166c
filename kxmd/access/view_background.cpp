#include "access/view_background.h"

#include "kxcore/environment_colors.h"
#include "kxcore/system.h"

KxCmEntityColor viewBackgroundColor() {
  const CVrEnvironmentColors* colors = CVrSystem::instance()->vrEnvironmentColors();
  const COLORREF shown = colors->backgroundColor(colors->currentContext());
  KxCmEntityColor color;
  color.setRGB(GetRValue(shown), GetGValue(shown), GetBValue(shown));
  return color;
}
