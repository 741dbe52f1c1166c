#include "access/preselection.h"

#include "kxbase/status.h"
#include "kxcore/selection_sets.h"

KxGdsName takePreselection() {
  KxGdsName chosen;
  KxResBuf* buffer = nullptr;
  if (kxedSSGetFirst(nullptr, &buffer) == RTNORM && buffer && buffer->type == RTPICKS) chosen = buffer->name;
  kxutRelRb(buffer);
  return chosen;
}
