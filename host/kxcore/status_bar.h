#pragma once

#include "kxcore/status_bar.h"

struct StatusBar : KxApStatusBar {
  void showTraySettings() override;
};
