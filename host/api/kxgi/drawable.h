#pragma once

#include "kxbase/rx_object.h"

// What a view can draw.
class KxGiDrawable : public KxRxObject {
  KXRX_DECLARE(KxGiDrawable)
};
