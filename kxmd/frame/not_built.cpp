/*
 * Prints a notice that names the running command from CMDNAMES, or leaves the name empty when that
 * can't be read.
 */
#include "frame/not_built.h"

#include "access/local_message.h"
#include "access/variables.h"
#include "kxcore/print.h"

void cmdNotBuilt() {
  kxutPrintf(messageText(35105, L"%s is not available yet.\n"),
             textVariable(L"CMDNAMES").value_or(KxString()));
}
