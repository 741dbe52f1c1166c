#pragma once

#include "kxbase/rx_object.h"

class KxDbField;

// The host's service 4.
class KxEdFieldServices : public KxRxObject {
  KXRX_DECLARE(KxEdFieldServices)

 public:
  static constexpr int kNumber = 4;

  // To be called before a field is worked out only to see what it would say.
  virtual void prepareForPreview(KxDbField* field) = 0;
};
