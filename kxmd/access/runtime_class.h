#pragma once

#include "kxbase/rx_class.h"

// A class of drawables that the module adds to the host's own. The descriptor belongs to the host and is set
// while the module is initialised.
struct RuntimeClass {
  const wchar_t* name;
  KxRxClass::Constructor constructor;
  KxRxClass* descriptor = nullptr;
};
