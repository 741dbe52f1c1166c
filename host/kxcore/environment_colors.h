#pragma once

#include "kxcore/environment_colors.h"

class EnvironmentColors : public CVrEnvironmentColors {
 public:
  int currentContext() const override { return 0; }
  COLORREF backgroundColor(int) const override { return background; }

  COLORREF background = RGB(33, 40, 48);
};
