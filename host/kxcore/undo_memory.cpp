/*
 * Frees memory when an allocation fails, by dropping old undo steps through the handler of
 * operator new.
 */
#include "host/kxcore/undo_memory.h"

#include <algorithm>
#include <thread>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"

namespace {

std::thread::id mainThread;

void findMemory() {
  // Returning makes operator new try again, so it returns only after a step was dropped. Other
  // threads get bad_alloc and leave the journals alone.
  if (std::this_thread::get_id() != mainThread || !UndoMemory::giveUpOldest()) throw std::bad_alloc();
}

}  // namespace

UndoMemory::UndoMemory() : before_(std::set_new_handler(findMemory)) {
  mainThread = std::this_thread::get_id();
}

bool UndoMemory::giveUpOldest() {
  const Host* host = Host::find();
  // Stops at the first drawing that had a step to drop.
  return host && std::any_of(host->documents.all().begin(), host->documents.all().end(),
                             [](const auto& one) { return one->database->state().journal.dropOldest(); });
}
