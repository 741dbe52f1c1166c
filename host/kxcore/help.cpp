#include "kxcore/help.h"

#include "kxbase/status.h"
#include "platform/machine/machine.h"

int kxedHelp(const wchar_t* file, const wchar_t* topic, int command) {
  Machine::current().calls.add(L"kxedHelp", L"%s, %s, %d", file, topic, command);
  return RTNORM;
}

int kxedFunHelp(const wchar_t* topic) {
  Machine::current().calls.add(L"kxedFunHelp", L"%s", topic);
  return RTNORM;
}
