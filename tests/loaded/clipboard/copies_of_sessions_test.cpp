#include <filesystem>

#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "kxdb/block.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/memory.h"
#include "platform/user/user.h"
#include "tests/support/host_test.h"
#include "tests/support/module.h"

namespace {

class CopiesOfSessions : public testing::Test {
 protected:
  ~CopiesOfSessions() override { std::filesystem::remove_all(home_); }

  // Answers how many objects the drawing has in the end.
  int session(std::initializer_list<const wchar_t*> steps) {
    Host host;
    host.machine.files.setDriveC(home_);
    host.machine.memory.shared.set(home_ / "shared");
    const Document& drawing = host.documents.create();
    const LoadedModule module(host, kModulePath);
    for (const wchar_t* step : steps) host.machine.user.does(step);
    host.commandLine.run();
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId());
    return space->entityIds().length();
  }
  std::ptrdiff_t files() const {
    return std::distance(std::filesystem::directory_iterator(home_ / "Temp"), {});
  }

  const std::filesystem::path home_ =
      std::filesystem::path(testing::TempDir()) / ("copies" + std::to_string(getpid()));
};

TEST_F(CopiesOfSessions, OnlyTheLastCopyIsKept) {
  std::filesystem::create_directories(home_);
  for (int i = 0; i < 4; ++i) {
    session({L"circle 0,0 5", L"copyclip last", L""});
    EXPECT_EQ(files(), 1) << i;
    EXPECT_EQ(session({L"pasteclip 5,5"}), 1) << i;
    EXPECT_EQ(files(), 1) << i;
  }
  session({L"circle 0,0 5", L"copyclip last", L"", L"circle 9,9 5", L"copyclip last", L""});
  EXPECT_EQ(files(), 1);
}

}  // namespace
