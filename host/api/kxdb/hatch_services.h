#pragma once

#include "kxbase/geometry.h"
#include "kxbase/rx_object.h"

class KxDbHatch;

// The host's service 5, which wants to know when a hatch has got another loop.
class KxDbHatchServices : public KxRxObject {
  KXRX_DECLARE(KxDbHatchServices)

 public:
  static constexpr int kNumber = 5;
  virtual void onLoopAdded(KxDbHatch& hatch, KxGePoint2d& pair) = 0;
};
