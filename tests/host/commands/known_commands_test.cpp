#include "host/commands/known_commands.h"

#include "host/host.h"
#include "host/kxcore/commands.h"
#include "tests/support/command_test.h"

namespace {

class KnownCommands : public CommandTest {};

// HELP would find a row by the local name too, but the command would need a drawing whatever the row says.
TEST_F(KnownCommands, StandUnderTheirGlobalNames) {
  for (const KnownCommand& known : knownCommands()) {
    const HostCommand* command = known.name ? host.commands.find(known.name) : nullptr;
    EXPECT_TRUE(!command || text::equalNoCase(command->global, known.name)) << command->global;
  }
}

}  // namespace
