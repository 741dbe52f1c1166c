#include "view/vports/vports_command.h"

#include "access/command_call.h"
#include "access/transaction.h"
#include "access/variables.h"
#include "kxbase/error.h"
#include "kxdb/services.h"
#include "view/vports/vports_model.h"

void cmdVportsCommandLine() {
  if (integerVariable(L"TILEMODE") == 0) return runHostCommand(L"MVIEW");
  DrawingTransaction changes(kxdbHostApplicationServices()->workingDatabase());
  try {
    CVrCmdVportsModel().run();
    changes.keep();
  } catch (const KxError&) {
    // Ends as a cancel does, with everything as it was.
  }
}
