/*
 * Checks that text read from the clipboard ends at its first zero, or with the data if there is
 * none.
 */
#include "access/clipboard_access.h"

#include "tests/support/host_test.h"
#include "win/clipboard_formats.h"

namespace {

class ClipboardTexts : public HostTest {};

TEST_F(ClipboardTexts, EndWithAZeroOrWithWhatIsThere) {
  const struct {
    std::vector<BYTE> bytes;
    std::string text;
  } cases[] = {{{'a', 'b', 0, 'c'}, "ab"}, {{'a', 'b'}, "ab"}, {{0}, ""}};
  const ClipboardAccess clipboard(nullptr);
  // Nothing has been written yet, which differs from a text that is empty.
  EXPECT_FALSE(clipboard.readText(CF_TEXT));
  for (const auto& c : cases) {
    ASSERT_TRUE(clipboard.write(CF_TEXT, c.bytes));
    EXPECT_EQ(clipboard.readText(CF_TEXT), c.text);
  }
}

}  // namespace
