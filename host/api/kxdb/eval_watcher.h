#pragma once

#include "kxdb/object.h"

// Protocol extension of the classes whose objects follow others: those that they are a persistent reactor of.
class KxDbEvalWatcherPE : public KxRxObject {
  KXRX_DECLARE(KxDbEvalWatcherPE)

 public:
  // Another object, or the watching one itself, was changed or erased; the other can't be opened for writing
  // yet. Undo and redo don't call it, for they bring back what it did as well.
  virtual void modified(KxDbObject* watching, const KxDbObject* notifying) = 0;

  // Something else than 0 holds it back.
  virtual short state() const { return 0; }
  virtual void setState(short /*state*/) {}
  virtual void reset(int /*options*/) {}
};
