/*
 * Records an added hatch loop in the machine's call log, with the hatch's number of loops.
 */
#include "host/kxdb/hatch_services.h"

#include "kxdb/hatch.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

KXRX_DEFINE_ABSTRACT(KxDbHatchServices, KxRxObject)

void HatchServices::onLoopAdded(KxDbHatch& hatch, KxGePoint2d&) {
  Machine::current().calls.add(L"hatch loop added", L"%d", hatch.numLoops());
}
