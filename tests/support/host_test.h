#pragma once

#include <gtest/gtest.h>

#include <string>

#include "host/host.h"
#include "tests/support/print.h"

// A test with a host of its own. What went wrong behind the test's back fails it at the end.
class HostTest : public testing::Test {
 protected:
  void TearDown() override {
    for (const std::wstring& fault : host.machine.faults.all()) ADD_FAILURE() << fault;
  }

  Host host;
};
