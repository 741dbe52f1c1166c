#pragma once

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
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
    settings_ = Host::current().variables.besideChanges(*drawing_);
  }
  ~UndoStep() {
    if (!drawing_ || !Host::current().documents.find(drawing_)) return;
    drawing_->state().erased.endCommand();
    bringResultsUpToDate();
    drawing_->state().journal.endStep();
    noteSettings();
  }
  UndoStep(const UndoStep&) = delete;
  UndoStep& operator=(const UndoStep&) = delete;

 private:
  // No way back through the history leads to what the file has.
  void noteSettings() const {
    if (Host::current().variables.besideChanges(*drawing_) == settings_) return;
    drawing_->state().dbmod = 1;
    drawing_->state().journal.setSaved(std::nullopt);
  }

  // While the step can still take in the rows that grow with them. Also those of other drawings that were
  // changed on the way, as by cells that were cut there.
  void bringResultsUpToDate() const {
    for (const auto& document : Host::current().documents.all()) {
      KxDbDatabase& drawing = *document->database;
      const DrawingState& state = drawing.state();
      const bool isDue = &drawing == drawing_ ? state.journal.isInOutermost()
                                              : state.results.hasNews() && !state.journal.isInStep();
      if (isDue) bringFieldsUpToDate(drawing);
    }
  }

  KxDbDatabase* drawing_;
  std::vector<Variables::Value> settings_;  // that the journal passes by
};
