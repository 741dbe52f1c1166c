#pragma once

#include "kxbase/registry.h"
#include "kxcore/command_stack.h"

// All commands that the host knows.
inline KxEdCommandStack* commandStack() {
  return KxEdCommandStack::cast(kxrxSysRegistry()->at(L"ACRX_REGISTERED_COMMANDS"));
}
