#pragma once

#include "kxdb/entity.h"

// Shows an object of another application.
class KxDbOle2Frame : public KxDbEntity {
  KXRX_DECLARE(KxDbOle2Frame)
};
