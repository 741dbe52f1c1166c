#pragma once

#include <optional>
#include <string>

// One thing that a person does at a terminal.
struct TerminalEvent {
  enum Kind {
    Letter,     // also with Ctrl or Alt, in UTF-8
    Key,        // another one, by its name
    Escape,     // the key alone
    Paste,      // a text at once
    Interrupt,  // Ctrl+C
    Resized,
    Returned,  // the process had stopped, and others have written on the screen
    Gone       // nobody is there any more
  };
  Kind kind;
  std::string sent = {};   // what the line editor gets
  std::wstring name = {};  // of a key; none when nobody knows it
};

// Reads what a terminal sends, a byte at a time: the rest belongs to whoever reads it next.
class TerminalInput {
 public:
  TerminalEvent next();
  // Whether the Esc key was pressed alone while nobody read. What else was typed meanwhile comes later.
  bool takeEscape();

 private:
  // None when something else has come, which "other_" says then. Within a key or a paste, news of the screen
  // can wait.
  std::optional<char> read(bool isWithin = true);
  TerminalEvent readKey();
  TerminalEvent readLetter(char first);
  TerminalEvent readPaste();

  bool hasMore() const;

  std::string ahead_;  // typed while nobody read
  TerminalEvent::Kind other_ = TerminalEvent::Gone;
  std::optional<TerminalEvent::Kind> later_;
};
