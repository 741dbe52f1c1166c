#pragma once

#include "kxdb/solid.h"

// What this host neither makes nor draws, but drawings may hold.

class KxDbTrace : public KxDbSolid {
  KXRX_DECLARE(KxDbTrace)
};

class KxDbPolygonMesh : public KxDbEntity {
  KXRX_DECLARE(KxDbPolygonMesh)
};

class KxDbMline : public KxDbEntity {
  KXRX_DECLARE(KxDbMline)
};
