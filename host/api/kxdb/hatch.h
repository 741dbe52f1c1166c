#pragma once

#include "kxdb/solid.h"

// An area filled with a pattern.
class KxDbHatch : public KxDbSolid {
  KXRX_DECLARE(KxDbHatch)
};
