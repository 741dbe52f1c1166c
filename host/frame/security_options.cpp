#include "host/frame/security_options.h"

#include "host/host.h"
#include "host/kxcore/commands.h"
#include "kxcore/command_stack.h"

// The dialog of the command SECURITY, which a module brings.
void SecurityOptions::showOptions(int) {
  constexpr int kAnyGroup = 2048;
  if (KxEdCommand* command = kxedCmdLookup2(L"SECURITY", false, kAnyGroup))
    Host::current().commands.executeCommand(command);
}
