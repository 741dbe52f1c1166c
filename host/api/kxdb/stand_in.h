#pragma once

#include "kxbase/string.h"

// A file that is used in place of one that should be there. That one is meant again as soon as it is.
struct KxDbStandIn {
  KxString file;
  KxString awaited;

  friend bool operator==(const KxDbStandIn&, const KxDbStandIn&) = default;
};
