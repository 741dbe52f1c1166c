#pragma once

#include <vector>

#include "kxbase/rx_object.h"
#include "kxbase/status.h"
#include "win/types.h"

using KxCommandHandler = void (*)();

namespace KxCommandFlags {
enum : int {
  // --- what the host heeds
  kTransparent = 0x1,  // also runs inside another command
  kTakesChoice = 0x2,  // what was chosen before answers its first question for objects
  kKeepsChoice = 0x4,  // what was chosen before stays so afterwards
  kOnlyInLayouts = 0x20,
  kNotOnPaper = 0x40,      // only in model space and in viewports
  kNoOwnStep = 0x1000000,  // of undo

  // --- What it doesn't look at. The names only tell what the commands with such a flag have in common.
  kDoneOnce = 0x10,          // is of no use again at once, or goes on by itself
  kUsual = 0x10000,          // nearly all; what for isn't known
  kOfProgram = 0x200000,     // is about the program and its macros more than about a drawing
  kUsualAlone = 0x400000,    // most that aren't transparent; what for isn't known
  kNotInHistory = 0x800000,  // is started by keys, menus and other commands, and not repeated
  kNotInBlockEditor = 0x2000000
};
}

// A command that the host can run.
class KxEdCommand : public KxRxObject {
  KXRX_DECLARE(KxEdCommand)

 public:
  virtual const wchar_t* groupName() const = 0;
  virtual const wchar_t* globalName() const = 0;
  virtual const wchar_t* localName() const = 0;
  virtual int commandFlags() const = 0;
};

// All commands of the host, which the system registry holds as "ACRX_REGISTERED_COMMANDS".
class KxEdCommandStack : public KxRxObject {
  KXRX_DECLARE(KxEdCommandStack)

 public:
  virtual KxEdCommand* addCommand(const wchar_t* group, const wchar_t* globalName, const wchar_t* localName,
                                  int flags, KxCommandHandler handler, HINSTANCE resources) = 0;
  // Runs it inside the command that asks for it.
  virtual void executeCommand(KxEdCommand* command) = 0;
  virtual Kstx::ErrorStatus removeCommand(const wchar_t* group, const wchar_t* globalName) = 0;
  // In the order in which they were added.
  virtual std::vector<KxEdCommand*> commands() const = 0;
};

// Adds commands to a stack on behalf of a library.
class KxEdCommandStackShadow {
 public:
  explicit KxEdCommandStackShadow(KxEdCommandStack* stack) : stack_(stack) {}

  KxEdCommand* addCommand(const wchar_t* group, const wchar_t* globalName, const wchar_t* localName,
                          int flags, KxCommandHandler handler, void* /*module*/, void* /*uiContext*/,
                          HINSTANCE resources) {
    return stack_ ? stack_->addCommand(group, globalName, localName, flags, handler, resources) : nullptr;
  }
  void executeCommand(KxEdCommand* command, void* /*context*/) {
    if (stack_ && command) stack_->executeCommand(command);
  }

 private:
  KxEdCommandStack* stack_;
};

// By its global name, or also by its local one; null when there is none.
KxEdCommand* kxedCmdLookup2(const wchar_t* name, bool onlyGlobal, int flags);
