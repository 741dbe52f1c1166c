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

  std::unique_ptr<LoadedModule> module = std::make_unique<LoadedModule>(host, kModulePath);
};
