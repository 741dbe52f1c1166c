#pragma once

#include "kxdb/open.h"

class KxDbObjectIdImpl {
 public:
  // Also objects on locked layers. Throws KxError when the object can't be opened.
  static KxDbObjectPointer<KxDbObject> safeOpenObject(KxDbObjectId id, KxDb::OpenMode mode, bool openErased);
};
