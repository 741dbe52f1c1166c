#include "access/command_call.h"

#include "access/command_stack.h"

void runHostCommand(const wchar_t* globalName) {
  constexpr int kFlags = 2048;
  KxEdCommand* command = kxedCmdLookup2(globalName, false, kFlags);
  if (!command) return;
  KxEdCommandStackShadow stack(commandStack());
  stack.executeCommand(command, nullptr);
}
