#pragma once

#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "win/dispatch.h"

// S_OK, unless the call was set to fail.
inline HRESULT statusOf(const wchar_t* call) {
  return static_cast<HRESULT>(Machine::current().calls.answer(call, S_OK));
}
