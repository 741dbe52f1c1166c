#pragma once

#include <string>

#include "platform/user/user.h"

// What waits for the user. Each kind takes its steps, shows itself and knows when it is over.
class Wait {
 public:
  enum class Taken {
    Yes,
    No,      // others may take it
    Refused  // it was for this, or for nobody
  };

  virtual ~Wait() = default;
  virtual std::wstring name() const = 0;  // for a person who reads why a step was refused
  virtual Wanted wanted() const { return {}; }
  virtual bool isOver() const = 0;
  // Before each step of the user.
  virtual void show() {}
  virtual Taken take(const Step& step) = 0;
  // Whether the user may rightly have nothing more to do here.
  virtual bool mayEnd() const { return false; }
  // Whether it presses no button, so that an empty line is always meant for it.
  virtual bool endsByEnter() const { return false; }
  // Whether time goes on while nobody does anything, as it doesn't for the caret of a text.
  virtual bool letsTimePass() const { return true; }

  bool hasRefused = false;  // what it was given last
};

// Whether letters go anywhere but into what waits.
bool hasFieldWithFocus();

// "!key esc" says in a question what "!esc" does, unless a field beside it has the focus.
Step asAnswer(const Step& step);
