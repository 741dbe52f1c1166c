#include "kxcore/placing_texts.h"

#include "host/host.h"
#include "kxbase/status.h"

KXRX_DEFINE_ABSTRACT(KxEdTextStyleUse, KxRxObject)

// Stands out from the background.
int kxedGetCurrentColors(KxColorSettings& colors) {
  constexpr int kMiddle = 3 * 128;
  const COLORREF behind = Host::current().system.environmentColors.background;
  const bool isLight = GetRValue(behind) + GetGValue(behind) + GetBValue(behind) >= kMiddle;
  colors.cursor = isLight ? RGB(0, 0, 0) : RGB(255, 255, 255);
  return RTNORM;
}
