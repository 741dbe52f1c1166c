#pragma once

#include <memory>

#include "tests/support/host_test.h"
#include "tests/support/module.h"

// A test of the module's commands as the user has them: in the host, with a new drawing open. What the module
// leaves behind when it is unloaded fails the test too.
class CommandTest : public DocumentTest {
 protected:
  void TearDown() override {
    module.reset();
    DocumentTest::TearDown();
  }

  // The calls that have no effect here but were made by the steps.
  std::wstring callsOf(std::initializer_list<const wchar_t*> steps) {
    host.machine.calls.clear();
    type(steps);
    std::wstring all;
    for (const std::wstring& call : host.machine.calls.calls()) all += call + L"; ";
    return all;
  }

  std::unique_ptr<LoadedModule> module = std::make_unique<LoadedModule>(host, kModulePath);
};
