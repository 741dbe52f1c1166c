#pragma once

#include "host/kxdb/journal.h"
#include "kxdb/undo.h"

class DrawingUndo : public KxDbUndoControllerEx {
 public:
  explicit DrawingUndo(const Journal& journal) : journal_(journal) {}
  int nextUndoEntryKind(KxString& label) const override;

 private:
  const Journal& journal_;
};
