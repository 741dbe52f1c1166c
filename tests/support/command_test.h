#pragma once

#include <initializer_list>
#include <memory>
#include <string>

#include "tests/support/host_test.h"

class LoadedModule;

// A test of the module's commands as the user has them: in the host, with a new drawing open. What the module
// leaves behind when it is unloaded fails the test too.
class CommandTest : public DocumentTest {
 protected:
  CommandTest();
  ~CommandTest() override;

  void TearDown() override;

  // The calls that have no effect here but were made by the steps.
  std::wstring callsOf(std::initializer_list<const wchar_t*> steps);

  std::unique_ptr<LoadedModule> module;
};
