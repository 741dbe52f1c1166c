#pragma once

#include <deque>
#include <iosfwd>
#include <memory>
#include <optional>
#include <string>

#include "console/terminal.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"

enum class Typist {
  Person,  // at a terminal, who sees what he types
  Pipe,    // a line at a time
  File     // all lines at once, so that an Esc is seen while something runs
};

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
  std::optional<std::wstring> readAtTerminal();
  std::wstring stepOf(const Terminal::Line& line) const;

  Machine& machine_;
  const Typist typist_;
  std::unique_ptr<Terminal> terminal_;
  bool isPrompting_ = false;       // as the last thing that was shown
  bool isOnScreen_ = false;        // what was typed last
  bool isReading_ = false;         // a line that is on the screen
  std::wstring prompt_;            // that the person answers, perhaps in several steps
  std::deque<std::wstring> next_;  // steps that came with the last one
  std::wstring begun_;             // the line that waits for its end, or is going to be a prompt
};
