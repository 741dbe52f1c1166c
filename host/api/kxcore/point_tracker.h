#pragma once

#include "kxbase/rx_object.h"

// Follow what the user points at.
class KxEdInputTracker : public KxRxObject {
  KXRX_DECLARE(KxEdInputTracker)
};

class KxEdPointTracker : public KxEdInputTracker {
  KXRX_DECLARE(KxEdPointTracker)
};
