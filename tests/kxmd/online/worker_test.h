#pragma once

#include <gtest/gtest.h>

#include "online/worker.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/internet.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/windows.h"
#include "strings/characters.h"
#include "tests/support/maker_server.h"
#include "tests/support/patience.h"
#include "tests/support/random_numbers.h"

// What the module does beside the main thread, on a machine without a host.
class WorkerTest : public testing::Test {
 protected:
  WorkerTest() {
    machine.internet.authorities = WebServer::authority();
    machine.internet.patience = std::chrono::hours(1);  // a silent server gives up first
    machine.pump.messages.patience = kPatience;
    machine.files.makeFolder(L"C:\\cache");
    machine.windows.main = window;
  }

  static LRESULT note(HWND, UINT message, WPARAM, LPARAM lParam) {
    if (message >= WM_USER) heard.push_back({message, lParam});
    return 0;
  }
  static inline std::vector<std::pair<UINT, LPARAM>> heard;

  void SetUp() override { heard.clear(); }
  void TearDown() override {
    for (const std::wstring& fault : machine.faults.all()) ADD_FAILURE() << text::toUtf8(fault);
  }

  Machine machine;
  HWND window = machine.windows.create({.procedure = note});
};
