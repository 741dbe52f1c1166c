#include "dialogs/dialog_help.h"

#include "kxcore/help.h"

int onDialogHelpInfo(const HELPINFO*) {
  kxedFunHelp(nullptr);
  return 1;
}
