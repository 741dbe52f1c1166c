#pragma once

#include <span>

// A command and what it does; or, without a name, the heading of those that follow. One that says nothing is
// for programs, not for users.
struct CommandHelp {
  const wchar_t* name = nullptr;
  const wchar_t* text = nullptr;
};

std::span<const CommandHelp> commandHelp();
