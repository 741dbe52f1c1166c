#include "tests/support/command_test.h"

#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "tests/support/module.h"

CommandTest::CommandTest() : module(std::make_unique<LoadedModule>(host, kModulePath)) {}
CommandTest::~CommandTest() = default;

void CommandTest::TearDown() {
  module.reset();
  DocumentTest::TearDown();
}

std::wstring CommandTest::callsOf(std::initializer_list<const wchar_t*> steps) {
  host.machine.calls.clear();
  type(steps);
  std::wstring all;
  for (const std::wstring& call : host.machine.calls.calls()) all += call + L"; ";
  return all;
}
