#include "host/kxcore/documents.h"
#include "tests/support/command_test.h"

namespace {

// The mouse rests where it is while the user zooms.
TEST_F(CommandTest, AClickSelectsOneCellOfATableAfterAZoom) {
  type({L"table", L"100,170", L"4", L"3", L"!press 340 360", L"!release 340 360"});
  EXPECT_EQ(drawing.view.surface.selectedCells, L"A1") << shown();
  type({L"zoom", L"2x", L"!press 340 360", L"!release 340 360"});
  EXPECT_EQ(drawing.view.surface.selectedCells.find(L':'), std::wstring::npos) << shown();
  EXPECT_NE(drawing.view.surface.selectedCells, L"");
}

}  // namespace
