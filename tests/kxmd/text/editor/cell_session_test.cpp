#include "host/kxcore/documents.h"
#include "tests/kxmd/text/editor/inplace_test.h"

namespace {

TEST_F(InplaceTest, TheFrameOfACellLeavesRoomForItsMargins) {
  KxDbMText cell;
  cell.setTextStyle(drawing.database->textstyle());
  cell.setTextHeight(1);
  cell.setWidth(20);
  cell.setContents(L"a");
  editor.setHostValues(0.25, 0.5);
  const auto look = [&](InplaceSession& session) {
    const TextEditorColumn& column = *session.model->columns().column(0);
    EXPECT_DOUBLE_EQ(column.extents.width, 21);
    EXPECT_DOUBLE_EQ(column.extents.origin.x, -0.5);
    EXPECT_DOUBLE_EQ(column.frame.origin.y, 0.25);
  };
  during({look}, [&] {
    return editor.editTableCell(&cell, false, true, drawing.database->layerZero(), 0, 0, 0, false);
  });
}

}  // namespace
