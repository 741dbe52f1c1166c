/*
 * Puts undo, auditing and named objects at the service of the editor interface. The undo
 * controller holds no history: each call goes to the journal in the state of the database it is
 * given. Moves through that journal pass through moveThrough, which then follows the drawing's
 * files, and most of them through moveAndTell, which also prints the steps. The audit reporter is
 * entered in the ledger for as long as it is set.
 */
#include "host/kxcore/general_services.h"

#include <algorithm>
#include <utility>

#include "host/host.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/undo_grouping.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/layout_manager.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/references/measured_files.h"
#include "host/kxdb/references/reference_edit.h"
#include "kxcore/print.h"
#include "kxdb/database.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

KXRX_DEFINE_ABSTRACT(KxEdGeneralServices, KxRxObject)

KxEdUndoController::~KxEdUndoController() = default;

namespace {
Journal& journal(const KxDbDatabase* database) { return database->state().journal; }

// The files that a drawing shows don't go back with it.
void moveThrough(KxDbDatabase& database, void (Journal::*move)()) {
  (journal(&database).*move)();
  followFilesUnnoticed(database);
}

// Tells the user by their names which steps go back or come again.
void moveAndTell(KxDbDatabase& database, void (Journal::*move)()) {
  // The same journal is read before and after the move, and the difference in its count of done
  // steps shows which steps were passed.
  const Journal& history = journal(&database);
  const std::size_t before = history.done();
  // Taken before the move, so that only files which this move leaves ahead are told of below, and
  // not those that were ahead already.
  const std::vector<std::wstring> ahead = filesAheadOf(database);
  moveThrough(database, move);
  const std::size_t after = history.done();
  const auto tell = [&](std::size_t step) {
    const std::wstring& name = history.steps()[step].label;
    if (!name.empty()) kxutPrintf(L"%s ", name);
  };
  // Steps going back are told newest first: from 5 done to 3, it names steps 4 and 3. Their labels
  // are read after the move, so the journal has to keep undone steps.
  for (std::size_t i = before; i > after;) tell(--i);
  // Steps coming again are told in the order they were made: from 3 done to 5, it names steps 3
  // and 4. Only one of the two loops runs.
  for (std::size_t i = before; i < after; ++i) tell(i);
  for (const std::wstring& file : filesAheadOf(database))
    if (std::find(ahead.begin(), ahead.end(), file) == ahead.end())
      kxutPrintf(L"\n%s keeps what was saved into it.\n", file);
}
}  // namespace

int UndoController::undoBusyLevel(const KxDbDatabase* database) const {
  // A move in progress counts as one more level: with a busy level of 2, an undo under way gives
  // 3.
  return journal(database).busyLevel + journal(database).isMoving();
}
bool UndoController::canUndo(const KxDbDatabase* database) const { return journal(database).canUndo(); }
void UndoController::undoStep(KxDbDatabase* database) { moveAndTell(*database, &Journal::undo); }
bool UndoController::canRedo(const KxDbDatabase* database) const { return journal(database).canRedo(); }
void UndoController::redoStep(KxDbDatabase* database) { moveAndTell(*database, &Journal::redo); }

void UndoController::labelNextEntry(KxDbDatabase* database, const wchar_t* label) {
  // A null label becomes an empty one, and moveAndTell leaves steps with empty labels out of what
  // it prints.
  journal(database).labelNextStep(label ? label : L"");
}
void UndoController::setGroup(KxDbDatabase* database, bool begin) { journal(database).setGroup(begin); }
bool UndoController::isGroupOpen(const KxDbDatabase* database) const {
  return journal(database).isGroupOpen();
}
void UndoController::placeStep(KxDbDatabase* database) { journal(database).placeBoundary(); }
bool UndoController::canStepBack(const KxDbDatabase* database) const {
  return journal(database).hasBoundary();
}
// Unlike the other moves, this one prints no step names.
void UndoController::stepBack(KxDbDatabase* database) { moveThrough(*database, &Journal::undoToBoundary); }
void UndoController::placeMark(KxDbDatabase* database) { journal(database).placeMark(); }
bool UndoController::hasMark(const KxDbDatabase* database) const { return journal(database).hasMark(); }
void UndoController::undoToMark(KxDbDatabase* database) { moveAndTell(*database, &Journal::undoToMark); }

void UndoController::discardUndoHistory(KxDbDatabase* database) { journal(database).discard(); }

void UndoController::setUndoControl(KxDbDatabase* database, int value) {
  // The grouping and the journal are set before the reactors hear of it, so a reactor that asks
  // for the state finds the new one.
  setUndoGrouping(value);
  journal(database).setControl(value);
  Host::current().editor.reactors.walk(
      [](KxEditorReactor* reactor) { reactor->systemVariableChanged(L"UNDOCTL", true); });
}

const KxDbNamedObjects& GeneralServices::namedObjects() const {
  // Made at the first call and shared by all later ones, so the returned reference stays valid.
  static const DrawingNames objects;
  return objects;
}

void GeneralServices::setAuditReporter(KxDbAuditReporter* reporter, PrintFunction print) {
  constexpr const wchar_t* kReporter = L"audit reporter";
  // The old reporter is given back before the new one is taken, so setting the same one again
  // keeps the ledger balanced. Null only takes the old one away.
  KxDbAuditReporter* before = std::exchange(drawingAuditor.reporter, reporter);
  if (before) Machine::current().ledger.give(kReporter, before);
  if (reporter) Machine::current().ledger.take(kReporter, reporter);
  print_ = print;
}

void GeneralServices::defaultAuditReport(int errors, int fixes) {
  // Without a print function the totals are dropped. With 3 and 2 it prints "Total errors found 3
  // fixed 2".
  if (print_) print_(text::format(L"Total errors found %d fixed %d\n", errors, fixes).c_str());
}

KxDbLayoutManager* GeneralServices::layoutManager() { return &Host::current().part<LayoutManager>(); }
