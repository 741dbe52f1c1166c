/*
 * Sets the cursor colour to a fixed entry of the palette that belongs to the current background,
 * and leaves the other colours as they are.
 */
#include "kxcore/placing_texts.h"

#include "host/host.h"
#include "host/kxcore/system.h"
#include "kxbase/status.h"
#include "kxcore/display_palette.h"

KXRX_DEFINE_ABSTRACT(KxEdTextStyleUse, KxRxObject)

// Stands out from the background.
int kxedGetCurrentColors(KxColorSettings& colors) {
  constexpr int kForeground = 7;
  colors.cursor = kxcmDispPalette(Host::current().system.environmentColors.background)[kForeground];
  return RTNORM;
}
