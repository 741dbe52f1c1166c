#pragma once

#include "kxbase/rx_object.h"

class KxDbEntity;

// What a double-click on an object does; a protocol of the object's class. The object is open for reading,
// and the host closes it.
class KxDbDoubleClickEdit : public KxRxObject {
  KXRX_DECLARE(KxDbDoubleClickEdit)

 public:
  virtual void startEdit(KxDbEntity* entity) = 0;
  virtual void finishEdit() = 0;
};
