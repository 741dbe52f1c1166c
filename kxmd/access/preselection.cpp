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

KxArray<KxDbObjectId> preselectedObjects() { return objectsOf(takePreselection().name); }
