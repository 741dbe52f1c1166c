#pragma once

#include <vector>

#include "kxbase/rx_object.h"
#include "kxbase/status.h"
#include "win/types.h"

using KxCommandHandler = void (*)();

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
