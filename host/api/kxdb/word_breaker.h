#pragma once

#include "kxbase/array.h"
#include "kxbase/rx_object.h"
#include "kxbase/string.h"

// Tells the text engine where lines may be broken; it asks host service 110.
class KxMTextWordBreaker : public KxRxObject {
  KXRX_DECLARE(KxMTextWordBreaker)

 public:
  virtual bool canBreakBetween(wchar_t before, wchar_t after) = 0;
  // The lengths of the pieces between the places where a break is allowed.
  virtual KxArray<int> getBreaks(const KxString& text) = 0;
};
