#pragma once

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"

// Makes all changes that a command makes to a drawing one step of its undo history. The command may close the
// drawing.
class UndoStep {
 public:
  UndoStep(KxDbDatabase* drawing, std::wstring_view label) : drawing_(drawing) {
    if (drawing_) drawing_->state().journal.beginStep(label);
  }
  ~UndoStep() {
    if (drawing_ && Host::current().documents.find(drawing_)) drawing_->state().journal.endStep();
  }
  UndoStep(const UndoStep&) = delete;
  UndoStep& operator=(const UndoStep&) = delete;

 private:
  KxDbDatabase* drawing_;
};
