#pragma once

#include <iosfwd>

#include "platform/machine/machine.h"

// From now on a signal that would end the process ends the user's input instead, so that nothing is lost.
void endInputOnSignals();

// Shows the machine's transcript on a terminal and reads the user's steps from it, a line each.
class Console {
 public:
  // Lines typed by hand are on the screen already.
  Console(Machine& machine, std::istream& input, std::ostream& output, bool typedByHand);

 private:
  void show(const Transcript::Entry& entry);

  std::ostream& output_;
  const bool typedByHand_;
};
