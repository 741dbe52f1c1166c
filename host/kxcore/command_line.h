#pragma once

#include <string>
#include <vector>

class Host;
class HostCommand;

// Who started a command; the values are those that CMDACTIVE shows.
enum class StartedBy { User = 1, Script = 1 + 4, Lisp = 1 + 32, Application = 1 + 64 };

// Reads commands from the user and runs them.
class CommandLine {
 public:
  explicit CommandLine(Host& host) : host_(host) {}

  // Runs commands until the user has nothing more to do.
  void run();
  void runCommand(std::wstring_view name, StartedBy by = StartedBy::User);
  // While another command waits for an answer; only some commands may.
  void runTransparently(std::wstring_view name);

  StartedBy startedBy = StartedBy::User;
  // Variables that no command may leave changed.
  std::vector<std::wstring> keptVariables;

 private:
  StartedBy starter() const;
  // Tells the user when there is no such command.
  const HostCommand* find(std::wstring_view name) const;
  void call(const HostCommand& command);

  Host& host_;
  std::wstring last_;
};
