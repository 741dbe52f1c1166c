#include "access/preselection.h"

#include "access/owned.h"
#include "access/selected_objects.h"
#include "kxbase/status.h"

KxGdsName takePreselection() {
  KxGdsName chosen;
  KxResBuf* buffer = nullptr;
  if (kxedSSGetFirst(nullptr, &buffer) == RTNORM && buffer && buffer->type == RTPICKS) chosen = buffer->name;
  kxutRelRb(buffer);
  return chosen;
}

KxArray<KxDbObjectId> preselectedObjects() {
  SelectionSet chosen;
  chosen.name = takePreselection();
  return objectsOf(chosen.name);
}
