#pragma once

#include "kxbase/rx_object.h"
#include "kxdb/object_id.h"
#include "win/gdi.h"

// The host's service 12, which hears of the style of a text before the user places it.
class KxEdTextStyleUse : public KxRxObject {
  KXRX_DECLARE(KxEdTextStyleUse)

 public:
  static constexpr int kNumber = 12;
  virtual void onPlacing(KxDbObjectId textStyle) = 0;
};

// What the cursor and all that hangs at it are drawn with.
struct KxColorSettings {
  COLORREF cursor = 0;
};
int kxedGetCurrentColors(KxColorSettings& colors);
