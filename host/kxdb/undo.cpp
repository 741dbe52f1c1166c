#include "host/kxdb/undo.h"

#include <utility>

#include "host/kxdb/drawing_state.h"
#include "kxdb/database.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {
constexpr const wchar_t* kTransaction = L"transaction";
}

KXRX_DEFINE_ABSTRACT(KxDbUndoController, KxRxObject)
KXRX_DEFINE_ABSTRACT(KxDbUndoControllerEx, KxDbUndoController)

KxDbTransactionManager::~KxDbTransactionManager() = default;

void DrawingTransactions::startTransaction() {
  Machine::current().ledger.take(kTransaction);
  journal_.startTransaction();
}
void DrawingTransactions::abortTransaction() {
  Machine::current().ledger.give(kTransaction);
  journal_.abortTransaction();
}

void DrawingTransactions::endTransaction() {
  Machine::current().ledger.give(kTransaction);
  journal_.endTransaction();
}

int DrawingUndo::nextUndoEntryKind(KxString& label) const {
  label.setEmpty();
  if (!journal_.canUndo()) return 0;
  const Journal::Step& next = journal_.steps()[journal_.done() - 1];
  label = next.label;
  return next.mark ? kMarkEntry : 0;
}

KxDbUndoController* KxDbDatabase::undoController() const { return &state_->undo; }
KxDbTransactionManager* KxDbDatabase::transactionManager() const { return &state_->transactions; }
bool KxDbDatabase::undoRecording() const { return state_->journal.recording; }
void KxDbDatabase::disableUndoRecording(bool disable) { state_->journal.recording = !disable; }

UnnoticedChange::UnnoticedChange(const KxDbDatabase& database)
    : drawing_(database.state()),
      recording_(std::exchange(drawing_.journal.recording, false)),
      dbmod_(drawing_.dbmod),
      saved_(drawing_.journal.saved()) {}
UnnoticedChange::~UnnoticedChange() {
  drawing_.journal.recording = recording_;
  drawing_.dbmod = dbmod_;
  drawing_.journal.setSaved(saved_);
}
