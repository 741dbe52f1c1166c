#include "access/command_call.h"

#include "kxbase/registry.h"
#include "kxcore/command_stack.h"

void runHostCommand(const wchar_t* globalName) {
  constexpr int kFlags = 2048;
  KxEdCommand* command = kxedCmdLookup2(globalName, false, kFlags);
  if (!command) return;
  KxEdCommandStackShadow stack(KxEdCommandStack::cast(kxrxSysRegistry()->at(L"ACRX_REGISTERED_COMMANDS")));
  stack.executeCommand(command, nullptr);
}
