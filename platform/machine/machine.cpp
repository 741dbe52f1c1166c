/*
 * Creates all parts of the machine in one block and hands them out as references, so that the
 * header needs none of their definitions. The constructor makes itself known through
 * currentMachine only when all parts stand, and the destructor withdraws that before they go. A
 * second machine beside a living one ends the process, and so does current() without any.
 */
#include "platform/machine/machine.h"

#include <cstdio>
#include <cstdlib>

#include "afx/display.h"
#include "platform/machine/call_log.h"
#include "platform/machine/certificates.h"
#include "platform/machine/clipboard.h"
#include "platform/machine/clock.h"
#include "platform/machine/extensions.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/internet.h"
#include "platform/machine/ledger.h"
#include "platform/machine/memory.h"
#include "platform/machine/menus.h"
#include "platform/machine/modules.h"
#include "platform/machine/pump.h"
#include "platform/machine/registry.h"
#include "platform/machine/timers.h"
#include "platform/machine/transcript.h"
#include "platform/machine/user_settings.h"
#include "platform/machine/windows.h"
#include "platform/machine/workers.h"
#include "platform/user/input.h"
#include "platform/user/input_method.h"
#include "platform/user/user.h"

namespace {
Machine* currentMachine = nullptr;
}

struct Machine::Parts {
  // The machine's references aren't bound yet here, and currentMachine isn't set. A part may keep
  // the machine it is given but must not reach for other parts in its constructor.
  explicit Parts(Machine& machine) : input(machine), pump(machine) {}

  Clock clock;
  User user;
  Transcript transcript;
  CallLog calls;
  Ledger ledger;
  Faults faults;
  Files files;
  Registry registry;
  Modules modules;
  Windows windows;
  GlobalMemory memory;
  Clipboard clipboard;
  Certificates certificates;
  Menus menus;
  Timers timers;
  Input input;
  InputMethod inputMethod;
  Extensions extensions;
  CDisplayData display;
  UserSettings settings;
  Pump pump;
  Internet internet;
  // Needs the pump and the clock, so it has to be declared after both. As the last member it is
  // also destroyed first.
  Workers workers{pump.messages, clock};
};

Machine::Machine()
    : parts_(std::make_unique<Parts>(*this)),
      clock(parts_->clock),
      user(parts_->user),
      transcript(parts_->transcript),
      calls(parts_->calls),
      ledger(parts_->ledger),
      faults(parts_->faults),
      files(parts_->files),
      registry(parts_->registry),
      modules(parts_->modules),
      windows(parts_->windows),
      memory(parts_->memory),
      clipboard(parts_->clipboard),
      certificates(parts_->certificates),
      menus(parts_->menus),
      timers(parts_->timers),
      input(parts_->input),
      inputMethod(parts_->inputMethod),
      extensions(parts_->extensions),
      display(parts_->display),
      settings(parts_->settings),
      pump(parts_->pump),
      internet(parts_->internet),
      workers(parts_->workers) {
  if (currentMachine) {
    std::fputs("a second machine was made while one lives\n", stderr);
    std::abort();
  }
  currentMachine = this;
}

Machine::~Machine() {
  // Messages are closed and workers joined while all parts still exist; parts_ is released only
  // after this body.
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
