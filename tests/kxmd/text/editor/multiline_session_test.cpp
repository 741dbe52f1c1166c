#include "tests/kxmd/text/editor/inplace_test.h"

namespace {

TEST_F(InplaceTest, TheDrawingHasWhatWasTyped) {
  const KxDbObjectId id = addMText(L"old");
  EXPECT_EQ(edit(id, {L"new "}), kTextEdited);
  EXPECT_EQ(contentsOf(id), L"new old");
}

}  // namespace
