#pragma once

#include <optional>
#include <string>
#include <vector>

#include "console/history.h"
#include "console/terminal_input.h"
#include "platform/user/user.h"

// The line editor of a person at a terminal, with a history that lasts.
class Terminal {
 public:
  enum class Ending {
    Enter,
    Letters,  // put into the text without Enter, by Ctrl+D or by the key that is named beside them
    Paste,    // of several lines, into a text
    Cancel,   // Esc or Ctrl+C
    EndKey,   // Ctrl+D on an empty line
    Key,      // another one there, which has a meaning of its own
    Gone      // nobody is there any more
  };
  struct Line {
    Ending ending = Ending::Gone;
    std::wstring text = {};
    std::wstring key = {};
    std::vector<std::wstring> others = {};  // lines behind it, which were pasted with it and shown
  };

  Terminal();
  ~Terminal();
  Terminal(const Terminal&) = delete;
  Terminal& operator=(const Terminal&) = delete;

  void useHistory(const std::string& file) { history_.use(file); }
  Line read(const std::wstring& prompt, const Wanted& wanted);
  // Whether the person has pressed Esc while something runs.
  bool takeEscape() { return input_.takeEscape(); }

 private:
  void use(const TerminalEvent& event, const Wanted& wanted);
  void useLetter(const std::string& sent, const Wanted& wanted);
  void useKey(const TerminalEvent& key, const Wanted& wanted);
  void cancel(const Wanted& wanted);
  void paste(std::wstring text, bool isForText);
  void end(Ending ending, std::wstring key = {});

  TerminalInput input_;
  std::optional<Line> line_;                  // once it has ended
  std::optional<std::wstring> pastedBehind_;  // letters, which come first
  bool hasTakenBack_ = false;                 // with the key before
  History history_;
};
