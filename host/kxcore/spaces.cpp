#include "kxcore/spaces.h"

#include "host/host.h"
#include "kxbase/status.h"

int kxedSetVarVpMax(bool maximized) {
  Host::current().variables.set(L"VPMAXIMIZEDSTATE", static_cast<short>(maximized));
  return RTNORM;
}

int kxedPspace() {
  Host::current().machine.calls.add(L"kxedPspace");
  return RTNORM;
}
