#include "access/preselection.h"

#include "access/selected_objects.h"
#include "kxbase/status.h"

SelectionSet takePreselection() {
  SelectionSet chosen;
  KxResBuf* buffer = nullptr;
  if (kxedSSGetFirst(nullptr, &buffer) == RTNORM && buffer && buffer->type == RTPICKS)
    chosen.name = buffer->name;
  kxutRelRb(buffer);
  return chosen;
}

SelectionSet chosenBefore() {
  SelectionSet chosen = takePreselection();
  if (!chosen.name.isNull()) kxedSSSetFirst(nullptr, nullptr);
  return chosen;
}

KxArray<KxDbObjectId> preselectedObjects() { return objectsOf(takePreselection().name); }
