#pragma once

#include "kxbase/rx_object.h"

// The host's service 108 wants to know before a reference is edited in its place.
class KxEdReferenceEditNotices : public KxRxObject {
  KXRX_DECLARE(KxEdReferenceEditNotices)

 public:
  static constexpr int kNumber = 108;
  virtual void beforeReferenceEdit() = 0;
};
