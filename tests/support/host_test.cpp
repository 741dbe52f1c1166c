#include "tests/support/host_test.h"

#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/resources/resources.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/services.h"
#include "platform/machine/faults.h"
#include "platform/machine/guids.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/random_numbers.h"

HostTest::HostTest() {
  repeatGuids(randomSeed());
  addModuleResources(host.machine.modules[L"kxmd"]);  // also where the module's classes are used without it
  host.commandLine.keptVariables = {L"OSMODE", L"ORTHOMODE", L"CMDECHO", L"DYNMODE", L"FILEDIA"};
}

void HostTest::TearDown() {
  for (const std::wstring& fault : host.machine.faults.all()) ADD_FAILURE() << fault;
}

void HostTest::user(std::initializer_list<const wchar_t*> steps) {
  for (const wchar_t* step : steps) host.machine.user.does(step);
}

void HostTest::type(std::initializer_list<const wchar_t*> steps) {
  user(steps);
  host.commandLine.run();
}

void HostTest::forgiveWrongAnswers() {
  const std::vector<std::wstring> faults = host.machine.faults.all();
  for (const std::wstring& fault : faults)
    if (fault.find(L"has no answer") != fault.npos || fault.find(L"was given the step") != fault.npos)
      host.machine.faults.take(fault);
}

std::wstring HostTest::shown() const { return host.machine.transcript.text(); }

DocumentTest::DocumentTest() : drawing(host.documents.create()) {}

int DocumentTest::entityCount() const {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->currentSpaceId());
  return space->entityIds().length();
}

KxDbObjectId DocumentTest::newest() {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(
      kxdbHostApplicationServices()->workingDatabase()->currentSpaceId());
  const KxArray<KxDbObjectId> all = space->entityIds();
  return all.isEmpty() ? KxDbObjectId() : all.last();
}
