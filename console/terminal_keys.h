#pragma once

#include <optional>
#include <string>
#include <string_view>

// A key that types no character.
struct TerminalKey {
  std::wstring name;     // "ctrl+left"
  std::string sequence;  // what xterm sends for it, whatever terminal it came from
};

// By what a terminal sends.
std::optional<TerminalKey> terminalKey(std::string_view sent);
