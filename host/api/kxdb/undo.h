#pragma once

#include "kxbase/rx_object.h"
#include "kxbase/string.h"

// The undo history of one drawing.
class KxDbUndoController : public KxRxObject {
  KXRX_DECLARE(KxDbUndoController)
};

class KxDbUndoControllerEx : public KxDbUndoController {
  KXRX_DECLARE(KxDbUndoControllerEx)

 public:
  static constexpr int kMarkEntry = 3;

  // Of the entry that the next step undoes: 0 for the changes of a command, also when there is none.
  virtual int nextUndoEntryKind(KxString& label) const = 0;
};
