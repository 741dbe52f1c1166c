#pragma once

#include <initializer_list>

#include "host/kxcore/commands.h"

struct OwnCommand {
  const wchar_t* name;
  KxCommandHandler handler;
};

inline void addOwnCommands(Commands& commands, std::initializer_list<OwnCommand> own) {
  for (const OwnCommand& command : own)
    commands.addCommand(L"HOST", command.name, command.name, 0, command.handler, nullptr);
}
