#include "kxcore/text_window.h"

#include "kxbase/status.h"
#include "platform/machine/machine.h"

int kxedGraphScr() {
  Machine::current().calls.add(L"kxedGraphScr");
  return RTNORM;
}
