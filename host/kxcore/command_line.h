#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "kxcore/command_line.h"
#include "kxcore/command_stack.h"

class CommandEvents;
class Host;
class HostCommand;

// Who started a command; the values are those that CMDACTIVE shows.
enum class StartedBy { User = 1, Script = 1 + 4, Lisp = 1 + 32, Application = 1 + 64 };

// Reads commands from the user and runs them.
class CommandLine : public CVrCommandLine, public CVrCommandRepeater {
 public:
  explicit CommandLine(Host& host) : host_(host) {}

  // Runs commands until the user has nothing more to do or the session ends.
  void run();
  void end();
  // Whether the line is QUIT, perhaps with an answer.
  bool isFarewell(std::wstring_view line) const;
  void runCommand(std::wstring_view name, StartedBy by = StartedBy::User);
  // In the place of the command that runs.
  void runInside(const HostCommand& command);
  // While another command waits for an answer; only some commands may.
  void runTransparently(std::wstring_view name);

  bool isCommandActive() const override;
  int commandsInProgress() const override { return static_cast<int>(running_.size()) + heldCommands; }
  void cancelCommand() override { isCancelling_ = isCommandActive(); }
  bool isCommandWaiting() const override { return !isCommandActive(); }
  void resumeCommand() override;
  void discardPendingInput(int options) override;
  void setRepeat(bool repeat) override { repeatsNext_ = repeat; }

  // Whether a command runs while another one waits for an answer.
  bool isInsideAnother() const;
  template <typename Test>
  bool isRunning(Test isWanted) const {
    return std::any_of(running_.begin(), running_.end(), isWanted);
  }
  // Whether prompts end without the user's answer.
  bool isCancelling() const;

  StartedBy startedBy = StartedBy::User;
  int heldCommands = 0;      // that count as running still, each until a pause
  bool tellsOfLeaks = true;  // whether what is left behind is a fault; users hear nothing of it
  // Variables that no command may leave changed.
  std::vector<std::wstring> keptVariables;

 private:
  void runTyped(const std::wstring& name);
  void showView();
  bool isKnown(const std::wstring& name) const;
  bool isSpareAnswer(const std::wstring& typed) const;
  StartedBy starter() const;
  // Tells the user when there is no such command.
  const HostCommand* find(std::wstring_view name);
  void call(const HostCommand& command, CommandEvents& events);
  bool runToItsEnd(const HostCommand& command);

  Host& host_;
  std::vector<KxCommandHandler> running_;  // each inside the one before it
  std::wstring last_;
  std::wstring view_, viewedDrawing_;  // what the user was told last
  bool isCancelling_ = false;
  bool isEnding_ = false;
  bool repeatsNext_ = false;
};
