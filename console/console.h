#pragma once

#include <iosfwd>
#include <memory>
#include <optional>
#include <string>

#include "console/terminal.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"

// Shows the machine's transcript on the standard output and takes the user's steps, a line each.
class Console {
 public:
  Console(Machine& machine, std::istream& input, Typist typist);
  ~Console();
  Console(const Console&) = delete;
  Console& operator=(const Console&) = delete;

  // Where a person's lines are kept for the next session.
  void useHistory(const std::string& file);

 private:
  void show(const Transcript::Entry& entry);
  std::optional<User::Given> readAtTerminal();
  User::Given given(const Terminal::Line& line) const;

  Machine& machine_;
  std::unique_ptr<Terminal> terminal_;
  bool isPrompting_ = false;   // as the last thing that was shown
  bool isOnScreen_ = false;    // what was typed last
  bool isReading_ = false;     // a line that is on the screen
  bool wasText_ = false;       // what the person typed into last
  bool hasEndedText_ = false;  // by Ctrl+D
  std::wstring prompt_;        // that the person answers, perhaps in several steps
  std::wstring begun_;         // the line that waits for its end, or is going to be a prompt
};
