#pragma once

#include <span>

class HostCommand;

enum class CommandWorks { WithDrawing, Always };

// All that the host knows of a command, by its global name. One of which HELP tells nothing is for programs,
// not for users. Without a name the text is the heading of those that follow.
struct KnownCommand {
  const wchar_t* name = nullptr;
  CommandWorks works = CommandWorks::WithDrawing;
  const wchar_t* help = nullptr;
  const wchar_t* topic = nullptr;  // where HELP tells more; that of a heading is for those that follow
};

std::span<const KnownCommand> knownCommands();

// Whether the command can do something while no drawing is open.
bool worksWithoutDrawing(const HostCommand& command);
