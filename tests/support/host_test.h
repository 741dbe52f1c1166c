#pragma once

#include <gtest/gtest.h>

#include <initializer_list>
#include <string>

#include "host/host.h"
#include "kxdb/open.h"
#include "tests/support/print.h"

class Document;

// A test with a host of its own. What went wrong behind the test's back fails it at the end.
class HostTest : public testing::Test {
 protected:
  HostTest();

  void TearDown() override;

  // Does the steps in order: commands, answers to their prompts and whatever else waits.
  void user(std::initializer_list<const wchar_t*> steps);
  void type(std::initializer_list<const wchar_t*> steps);
  std::wstring shown() const;

  // For steps at random: an answer that doesn't fit is no fault.
  void forgiveWrongAnswers();

  Host host;
};

// The same with a new drawing open.
class DocumentTest : public HostTest {
 protected:
  DocumentTest();

  int entityCount() const;

  // In the space in which the user works now; null when that is empty.
  static KxDbObjectId newest();
  template <typename Entity>
  static KxDbObjectPointer<Entity> newest(KxDb::OpenMode mode = KxDb::kForRead) {
    return KxDbObjectPointer<Entity>(newest(), mode);
  }

  Document& drawing;
};
