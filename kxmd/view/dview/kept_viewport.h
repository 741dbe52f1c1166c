#pragma once

#include "kxdb/open.h"

// The viewport in which the user works, as the drawing kept it when this was made.
class KeptViewport {
 public:
  KeptViewport();
  void restore() const;

 private:
  KxDbObjectId id_;
  KxDbObjectPointer<KxDbObject> copy_;
};

// Of model space or of a layout; null when there is none.
KxDbObjectId currentViewportId();
