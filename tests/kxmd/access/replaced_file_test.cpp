/*
 * Checks that a file being replaced keeps its old contents until finish is called, and that the
 * unfinished one doesn't show up in the folder.
 */
#include "access/replaced_file.h"

#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/support/command_test.h"

namespace {

using ReplacedFiles = CommandTest;

// A session may be killed while it writes.
TEST_F(ReplacedFiles, LeaveNothingBehindBeforeTheyAreWhole) {
  Files& files = host.machine.files;
  files.makeFolder(L"C:\\work");
  files.replace(L"C:\\work\\a.sld", "old");
  const auto contents = [&] {
    std::string read;
    files.read(L"C:\\work\\a.sld", read);
    return read;
  };
  ReplacedFile file(L"C:\\work\\a.sld");
  ASSERT_NE(file.stream(), nullptr);
  std::fputs("new and longer", file.stream());
  // Pushes the text out of the stream's buffer; otherwise the old contents could still be there
  // merely because nothing had been written yet.
  std::fflush(file.stream());
  EXPECT_EQ(files.list(L"C:\\work").size(), 1u);
  EXPECT_EQ(contents(), "old");
  EXPECT_TRUE(file.finish());
  EXPECT_EQ(files.list(L"C:\\work").size(), 1u);
  EXPECT_EQ(contents(), "new and longer");
}

}  // namespace
