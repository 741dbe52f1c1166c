/*
 * Swaps the handles of objects with those of their successors, and swaps them back on destruction
 * unless stay was called.
 */
#include "host/kxdb/references/successor_handles.h"

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "kxdb/database.h"

static void exchangeHandles(KxDbObjectId a, KxDbObjectId b) {
  ObjectSlot &first = *findSlot(a), &second = *findSlot(b);
  std::swap(first.handle, second.handle);
  // The slots hold the swapped handles by now, so both entries of the lookup are overwritten and
  // neither is left stale.
  first.database->state().objects[first.handle] = a;
  second.database->state().objects[second.handle] = b;
}

SuccessorHandles::SuccessorHandles(const std::map<KxDbObjectId, KxDbObjectId>& successors) {
  for (const auto& [before, after] : successors) {
    // Handles count within one drawing, so a pair across two is left as it is.
    if (!before.isValid() || !after.isValid() || before.database() != after.database()) continue;
    exchangeHandles(before, after);
    exchanged_.emplace_back(before, after);
  }
}

SuccessorHandles::~SuccessorHandles() {
  for (const auto& [before, after] : exchanged_) exchangeHandles(before, after);
}
