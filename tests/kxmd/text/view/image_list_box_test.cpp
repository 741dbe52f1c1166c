/*
 * Opens a dialog on a stacked half and goes by what its list box has drawn, since a list of
 * pictures and texts has no plain text to compare.
 */
#include "platform/dialogs/template.h"
#include "platform/machine/device_context.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/editor/command_numbers.h"

namespace {

TEST_F(InplaceTest, ListsOfStacksHaveTheirPicturesBesideWhatIsMarked) {
  const auto look = [&](InplaceSession&) {
    const auto box = host.machine.windows.find(controlOf(GetActiveWindow(), 40364));
    ASSERT_TRUE(box && box->picture);
    std::wstring seen;
    for (const HDC__::Drawn& drawn : box->picture->drawn) {
      seen += drawn.text + (drawn.text.empty() ? L"" : L" ");
      // A highlight fill is noted between picture and text, so the expected string proves the
      // middle row alone is marked. Starting at x 24 keeps it off the row's left edge.
      if (drawn.shape == HDC__::Drawn::Area && drawn.color == GetSysColor(COLOR_HIGHLIGHT)) {
        EXPECT_EQ(drawn.points.front().x, 24);
        seen += L"marked ";
      }
    }
    EXPECT_EQ(seen, L"(picture 0) 上 (picture 1) marked 中 (picture 2) 下 ");
  };
  const KxDbObjectId id = addMText(L"\\A1;{\\H0.7x;\\S1/2;}");
  edit(id, {L"!key ctrl+a", command(TextCommand::EditStack), look, L"!click cancel"});
}

}  // namespace
