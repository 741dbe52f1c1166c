/*
 * Registers handlers with the machine's pump for idle time, and records them in the ledger until
 * they are removed.
 */
#include "kxcore/idle.h"

#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"

namespace {
constexpr const wchar_t* kIdleCall = L"idle call";
}

void kxedRegisterOnIdleWinMsg(void (*handler)()) {
  Machine::current().ledger.take(kIdleCall, handler);
  Machine::current().pump.idleHandlers.add(handler);
}

void kxedRemoveOnIdleWinMsg(void (*handler)()) {
  // Only a handler that was really registered is given back.
  if (Machine::current().pump.idleHandlers.remove(handler))
    Machine::current().ledger.give(kIdleCall, handler);
}
