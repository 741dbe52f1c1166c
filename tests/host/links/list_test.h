#pragma once

#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"

// A list that tables show, and that other people change too.
class ListTest : public DocumentTest {
 protected:
  void save(const std::string& contents) { host.machine.files.replace(L"C:\\p.csv", contents); }
  std::string saved() {
    std::string contents;
    host.machine.files.read(L"C:\\p.csv", contents);
    return contents;
  }
};
