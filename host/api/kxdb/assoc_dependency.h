#pragma once

#include "kxdb/object.h"

// Follows an object for a group of constraints, which owns it. The object knows it as a persistent reactor.
class KxDbAssocDependency : public KxDbObject {
  KXRX_DECLARE(KxDbAssocDependency)
};
