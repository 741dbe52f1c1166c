#pragma once

#include "kxdb/database.h"

// Ends a command that works on many objects when the user wants that. What it has changed is taken back.
struct StoppedByUser {};

// To be called between any two objects.
void letUserStop();

// Does the same with each of them.
template <typename Ids, typename Work>
void withEach(const Ids& ids, Work work) {
  for (const KxDbObjectId& id : ids) {
    letUserStop();
    work(id);
  }
}
