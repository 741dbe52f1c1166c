/*
 * Adds the host's commands to one group, HOST, passing the same name for both names that
 * addCommand takes.
 */
#pragma once

#include <initializer_list>

#include "host/kxcore/commands.h"

struct OwnCommand {
  const wchar_t* name;
  KxCommandHandler handler;
  int flags = KxCommandFlags::kTakesChoice;
};

inline void addOwnCommands(Commands& commands, std::initializer_list<OwnCommand> own) {
  for (const OwnCommand& command : own)
    commands.addCommand(L"HOST", command.name, command.name, command.flags, command.handler, nullptr);
}
