#pragma once

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"

// Makes all changes that are made to a drawing while it lives one step of its undo history. The drawing may
// be closed meanwhile.
class UndoStep {
 public:
  using Kind = Journal::StepKind;

  UndoStep(KxDbDatabase* drawing, std::wstring_view label, Kind kind = Kind::Own) : drawing_(drawing) {
    if (!drawing_) return;
    drawing_->state().journal.beginStep(label, kind);
    drawing_->state().erased.beginCommand(drawing_->state().nextHandle);
  }
  ~UndoStep() {
    if (!drawing_ || !Host::current().documents.find(drawing_)) return;
    drawing_->state().erased.endCommand();
    drawing_->state().journal.endStep();
    bringResultsUpToDate();
  }
  UndoStep(const UndoStep&) = delete;
  UndoStep& operator=(const UndoStep&) = delete;

 private:
  // Also those of other drawings that were changed on the way, as by cells that were cut there.
  void bringResultsUpToDate() const {
    for (const auto& document : Host::current().documents.all()) {
      KxDbDatabase& drawing = *document->database;
      const bool isConcerned = &drawing == drawing_ || drawing.state().results.hasNews();
      if (isConcerned && !drawing.state().journal.isInStep()) bringFieldsUpToDate(drawing);
    }
  }

  KxDbDatabase* drawing_;
};
