/*
 * Column commands are run on a text under in-place edit, and the column type, count and widths are
 * read back from the stored object. One test checks how a fixed width is shared out, the other how
 * text flows on while the column type changes within a single edit.
 */
#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/editor/command_numbers.h"

namespace {

using ColumnsInPlace = InplaceTest;

TEST_F(ColumnsInPlace, DivideTheWidthOfTheText) {
  const struct {
    // Three columns and two gutters fill the width: 3 * 20 + 2 * 50 = 160 and 3 * 10 + 2 * 45 =
    // 120. At 20 the gutters shrink to nothing and each column gets a third.
    double width, gutter, column;
  } cases[] = {{160, 50, 20}, {120, 45, 10}, {40, 5, 10}, {20, 0, 20 / 3.0}};
  for (const auto& c : cases) {
    const KxDbObjectId id = addMText(L"some text");
    KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(c.width);
    edit(id, {command(TextCommand::ThreeColumns),
              [](InplaceSession& s) { EXPECT_TRUE(s.undoStack->canUndo()); }});
    KxDbObjectPointer<KxDbMText> text(id);
    EXPECT_EQ(text->getColumnType(), KxDbMText::kStaticColumns);
    EXPECT_EQ(text->getColumnCount(), 3);
    EXPECT_NEAR(text->getColumnGutterWidth(), c.gutter, 1e-9) << c.width;
    EXPECT_NEAR(text->getColumnWidth(), c.column, 1e-9) << c.width;
    EXPECT_NEAR(text->width(), c.width, 1e-9);
    // Closed before the next edit, which repeats the command on a text that already has these
    // columns and so must leave nothing to undo.
    text.close();
    edit(id, {command(TextCommand::ThreeColumns),
              [](InplaceSession& s) { EXPECT_FALSE(s.undoStack->canUndo()); }});
  }
}

TEST_F(ColumnsInPlace, FlowFromOneToTheNext) {
  const KxDbObjectId id = addMText(L"one\\Ptwo\\Pthree");
  {
    const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
    text->setWidth(60);
    text->setHeight(20);
  }
  edit(id, {command(TextCommand::DynamicColumnsOfOwnHeights),
            [](InplaceSession& s) { EXPECT_EQ(s.model->mtext()->getColumnWidth(), 60); },
            command(TextCommand::DynamicColumns), L"!key ctrl+end", L"!key alt+enter", L"x",
            [](InplaceSession& s) { EXPECT_GT(s.model->columns().count(), 1); },
            command(TextCommand::NoColumns)});
  EXPECT_EQ(KxDbObjectPointer<KxDbMText>(id)->getColumnType(), KxDbMText::kNoColumns);
}

}  // namespace
