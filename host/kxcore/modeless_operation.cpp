/*
 * Brackets modeless operations with undo steps. Each start pushes a step on the working database
 * and takes an entry in the ledger; each end drops the newest step and gives the entry back, so
 * starts and ends must pair up.
 */
#include "kxcore/modeless_operation.h"

#include <memory>
#include <vector>

#include "host/host.h"
#include "host/kxcore/undo_step.h"
#include "kxdb/services.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {

constexpr const wchar_t* kOperation = L"modeless operation";

// Those that run, each inside the one before it.
struct ModelessOperations {
  std::vector<std::unique_ptr<UndoStep>> steps;
};

}  // namespace

void kxedSendModelessOperationStart(const wchar_t* label) {
  Host& host = Host::current();
  host.part<ModelessOperations>().steps.push_back(std::make_unique<UndoStep>(
      kxdbHostApplicationServices()->workingDatabase(), label ? label : L"", UndoStep::Kind::Joined));
  host.machine.ledger.take(kOperation);
}

void kxedSendModelessOperationEnded(const wchar_t*) {
  Host& host = Host::current();
  auto& steps = host.part<ModelessOperations>().steps;
  // An end without a start is ignored, which keeps the ledger from being given back what was never
  // taken.
  if (steps.empty()) return;
  steps.pop_back();
  host.machine.ledger.give(kOperation);
}
