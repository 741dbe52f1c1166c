/*
 * Selects hatches by an entity filter and runs DRAWORDER on them to put them behind the rest.
 */
#include "session/hatch_to_back.h"

#include "access/local_message.h"
#include "access/owned.h"
#include "access/variables.h"
#include "kxbase/status.h"
#include "kxcore/command_call.h"
#include "kxcore/print.h"

void cmdHatchtoback() {
  const ResultBuffers onlyHatches(kxutBuildList(0, L"HATCH"));
  SelectionSet hatches;
  if (kxedSSGet(L"X:C", nullptr, nullptr, onlyHatches.get(), hatches.name) != RTNORM) {
    kxutPrintf(messageText(34101, L"\nNo hatch objects found."));
    return;
  }
  int count = 0;
  if (kxedSSLength(hatches.name, count) != RTNORM || count <= 0) return;
  // The empty string ends the object selection of DRAWORDER; without it "_Back" would be taken as
  // a further selection.
  const ResultBuffers command(
      kxutBuildList(RTSTR, L"DRAWORDER", RTPICKS, hatches.name, RTSTR, L"", RTSTR, L"_Back"));
  int status = RTERROR;
  {
    // Echo is off only inside this block, so it is back before the message is printed.
    const TemporaryVariable quiet(L"CMDECHO", 0);
    status = kxedCommandS(command.get());
  }
  if (status == RTNORM) kxutPrintf(messageText(34102, L"\n%d hatch object(s) sent to back."), count);
}
