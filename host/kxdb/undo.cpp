#include "host/kxdb/undo.h"

#include "host/kxdb/drawing_state.h"
#include "kxdb/database.h"

KXRX_DEFINE_ABSTRACT(KxDbUndoController, KxRxObject)
KXRX_DEFINE_ABSTRACT(KxDbUndoControllerEx, KxDbUndoController)

int DrawingUndo::nextUndoEntryKind(KxString& label) const {
  label.setEmpty();
  if (!journal_.canUndo()) return 0;
  const Journal::Step& next = journal_.steps()[journal_.done() - 1];
  label = next.label;
  return next.mark ? kMarkEntry : 0;
}

KxDbUndoController* KxDbDatabase::undoController() const { return &state_->undo; }
bool KxDbDatabase::undoRecording() const { return state_->journal.recording; }
void KxDbDatabase::disableUndoRecording(bool disable) { state_->journal.recording = !disable; }
