/*
 * Checks that writeOverFile brings the earlier file back when the function that writes the new one
 * reports failure. The steps build on each other, since files left by one step decide which
 * numbered name the next copy can take.
 */
#include "access/earlier_file.h"

#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"

namespace {

using EarlierFile = DocumentTest;

// As a host does whose disk is full.
TEST_F(EarlierFile, IsBackWhenOnlyHalfOfTheNewOneWasWritten) {
  Files& files = host.machine.files;
  const KxString path = L"C:\\plan.dwg";
  const auto contents = [&](const wchar_t* name) {
    std::string bytes;
    return files.read(name, bytes) == FileStatus::Ok ? bytes : "none";
  };
  const auto writeHalf = [&] { return files.replace(path.view(), "ha"), false; };
  EXPECT_FALSE(writeOverFile(path, writeHalf));
  EXPECT_EQ(contents(path), "none") << "half a drawing would look like one";

  files.replace(path.view(), "whole");
  // The first numbered name is taken, so the copy has to go elsewhere and leave this file alone.
  files.replace(L"C:\\plan_1.dwg", "another");
  EXPECT_FALSE(writeOverFile(path, writeHalf));
  EXPECT_EQ(contents(path), "whole");
  EXPECT_EQ(contents(L"C:\\plan_1.dwg"), "another");
  EXPECT_FALSE(files.exists(L"C:\\plan_2.dwg"));

  EXPECT_FALSE(writeOverFile(path, [&] {
    writeHalf();
    // Set after the copy was made, so it is the way back that fails; the copy then stays and the
    // user is told its name.
    files.failNth(Files::Operation::Rename, 1);
    return false;
  }));
  EXPECT_EQ(contents(L"C:\\plan_2.dwg"), "whole");
  EXPECT_NE(shown().find(L"C:\\plan_2.dwg"), std::wstring::npos);

  // If no copy can be made, the writer must not run at all.
  files.failNth(Files::Operation::Write, 1);
  EXPECT_FALSE(writeOverFile(path, [] { return ADD_FAILURE() << "there is no copy", true; }));
  EXPECT_TRUE(writeOverFile(path, [&] { return files.replace(path.view(), "new") == FileStatus::Ok; }));
  EXPECT_EQ(contents(path), "new");
  // plan_2 is still there from the failed rename, so plan_3 would be the next free name.
  EXPECT_FALSE(files.exists(L"C:\\plan_3.dwg"));
}

}  // namespace
