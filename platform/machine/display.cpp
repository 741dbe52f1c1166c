/*
 * Answers with the current machine's display data, or with default ones while there is no machine.
 */
#include "afx/display.h"

#include "platform/machine/machine.h"

const CDisplayData& AfxGetDisplayData() {
  static const CDisplayData unscaled;
  const Machine* machine = Machine::find();
  return machine ? machine->display : unscaled;
}
