#include "host/kxcore/stoppable_work.h"

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/services.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"

// What couldn't be taken back alone goes on to its end.
void letUserStop() {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  const bool isAlone = Host::current().commandLine.commandsInProgress() == 1;
  if (isAlone && drawing && drawing->state().journal.keepsSteps() && Machine::current().user.stopsWork())
    throw StoppedByUser();
}
