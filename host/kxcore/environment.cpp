/*
 * Answers environment queries from the host's own table, and logs requests to disable a feature.
 */
#include "kxcore/environment.h"

#include "host/host.h"
#include "kxbase/status.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

int kxedGetEnv(const wchar_t* name, KxString& value) {
  // A null name is looked up as the empty one. On RTERROR the value stays as it was.
  const auto found = Host::current().environment.find(name ? name : L"");
  if (found == Host::current().environment.end()) return RTERROR;
  value = found->second;
  return RTNORM;
}

int kxapDisableFeature(int feature) {
  CallLog& calls = Machine::current().calls;
  calls.add(L"kxapDisableFeature", L"%d", feature);
  return static_cast<int>(calls.answer(L"kxapDisableFeature", 1));
}
