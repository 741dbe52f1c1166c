#pragma once

#include <gtest/gtest.h>

#include <initializer_list>
#include <string>

#include "host/host.h"
#include "host/resources/resources.h"
#include "kxdb/block.h"
#include "tests/support/print.h"

// A test with a host of its own. What went wrong behind the test's back fails it at the end.
class HostTest : public testing::Test {
 protected:
  HostTest() {
    addModuleResources(host.machine.modules[L"kxmd"]);  // also where the module's classes are used without it
    host.commandLine.keptVariables = {L"OSMODE", L"ORTHOMODE", L"CMDECHO", L"DYNMODE", L"FILEDIA"};
  }

  void TearDown() override {
    for (const std::wstring& fault : host.machine.faults.all()) ADD_FAILURE() << fault;
  }

  // Does the steps in order: commands, answers to their prompts and whatever else waits.
  void user(std::initializer_list<const wchar_t*> steps) {
    for (const wchar_t* step : steps) host.machine.user.does(step);
  }
  void type(std::initializer_list<const wchar_t*> steps) {
    user(steps);
    host.commandLine.run();
  }
  std::wstring shown() const { return host.machine.transcript.text(); }

  Host host;
};

// The same with a new drawing open.
class DocumentTest : public HostTest {
 protected:
  int entityCount() const {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->currentSpaceId());
    return space->entityIds().length();
  }

  // In the space in which the user works now; null when that is empty.
  static KxDbObjectId newest() {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(
        kxdbHostApplicationServices()->workingDatabase()->currentSpaceId());
    const KxArray<KxDbObjectId> all = space->entityIds();
    return all.isEmpty() ? KxDbObjectId() : all.last();
  }
  template <typename Entity>
  static KxDbObjectPointer<Entity> newest(KxDb::OpenMode mode = KxDb::kForRead) {
    return KxDbObjectPointer<Entity>(newest(), mode);
  }

  Document& drawing = host.documents.create();
};
