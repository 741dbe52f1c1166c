#include "platform/machine/machine.h"

#include <cstdio>
#include <cstdlib>

namespace {
Machine* currentMachine = nullptr;
}

Machine::Machine() {
  if (currentMachine) {
    std::fputs("a second machine was made while one lives\n", stderr);
    std::abort();
  }
  currentMachine = this;
}

Machine::~Machine() {
  pump.messages.close();
  workers.join();
  currentMachine = nullptr;
}

Machine* Machine::find() { return currentMachine; }

Machine& Machine::current() {
  if (!currentMachine) {
    std::fputs("there is no machine yet\n", stderr);
    std::abort();
  }
  return *currentMachine;
}
