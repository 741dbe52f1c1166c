/*
 * Texts are laid out in the editor model, and the frames of their columns are compared with
 * positions worked out by hand. Column settings go into the source text first, because layOut
 * loads it and later changes to the source would not be seen. Clicking on the characters checks
 * the way back from a point to a location.
 */
#include "tests/kxmd/text/model/loaded_model.h"

namespace {

class Columns : public LoadedModel {
 protected:
  void layOut(const wchar_t* contents, int attachment = 1) {
    // With a height of 1, sizes in the tests can be read as multiples of the text height.
    source.setTextHeight(1);
    source.setAttachment(attachment);
    source.setContents(contents);
    editor.loadFromMText(source, PercentSigns::Keep);
  }
  void makeColumns(KxDbMText::ColumnType type, int count) {
    source.setColumnType(type);
    source.setColumnCount(count);
    source.setColumnWidth(10);
    source.setColumnGutterWidth(2);
  }
  const TextEditorColumn& column(int index) const { return *editor.columns().column(index); }

  // Whether a click on every character finds it.
  void clickAll() const {
    for (TextEditorLocation at = editor.startLocation(); at.hasNext(); at = at.next(LineEnds::Skip)) {
      const TextEditorFragment& fragment = *at.getFragment();
      // A tenth into the character and just above the bottom of its line, so the nearest location
      // is the one before it.
      const KxGePoint3d point{fragment.x() + 0.1 * fragment.advance(), at.getLine()->bottom() + 0.01, 0};
      EXPECT_TRUE(editor.isPointInColumns(point));
      EXPECT_EQ(editor.locationFromPoint(point.x, point.y), at);
    }
  }

  KxDbMText source;
};

TEST_F(Columns, StandSideBySide) {
  makeColumns(KxDbMText::kStaticColumns, 3);
  source.setHeight(4);
  layOut(L"one two three\\Nfour", 2);
  ASSERT_EQ(editor.columns().count(), 3);
  for (int i = 0; i < 3; ++i) {
    // Attachment 2 centres the whole set: 3 * 10 + 2 * 2 = 34 wide, so it starts at -17, and each
    // column follows 10 + 2 = 12 further on.
    EXPECT_DOUBLE_EQ(column(i).frame.origin.x, -17 + 12 * i);
    EXPECT_DOUBLE_EQ(column(i).frame.width, 10);
    EXPECT_DOUBLE_EQ(column(i).frame.height, 4);
  }
  clickAll();
  editor.setCaret(editor.lastParagraphEnd());
  // The active column is brought up to date after the caret has moved; it counts from 0, so 1 is
  // the second.
  editor.columns().updateActiveColumn();
  EXPECT_EQ(editor.columns().activeColumn(), 1);
}

TEST_F(Columns, KeepTheirFramesWhenTheTextIsLarger) {
  makeColumns(KxDbMText::kStaticColumns, 1);
  source.setHeight(1);
  layOut(L"aword_for_a_column\\Nand\\Nmore\\Ncolumns than one");
  EXPECT_DOUBLE_EQ(column(0).frame.width, 10);
  // The long first word sticks out of the column; only the extents follow it, not the frame.
  EXPECT_DOUBLE_EQ(column(0).extents.width, column(0).lines().front()->width());
  EXPECT_GT(editor.columns().count(), 1);
  clickAll();
}

TEST_F(Columns, HaveHeightsOfTheirOwnWhenTheyFollowTheText) {
  makeColumns(KxDbMText::kDynamicColumns, 2);
  source.setColumnHeight(0, 3);
  layOut(L"a\\Pb\\Pc\\Pd");
  EXPECT_DOUBLE_EQ(column(0).frame.height, 3);
  EXPECT_DOUBLE_EQ(column(1).frame.height, source.getManualColumnHeight(1));
  EXPECT_TRUE(editor.hasManualColumnHeights());
}

TEST_F(Columns, FrameTheWholeTextWithoutThem) {
  for (int attachment = 1; attachment <= 9; ++attachment) {
    SCOPED_TRACE(attachment);
    // Odd attachments get a width of 20, even ones 0, so both texts with and without a width
    // occur.
    source.setWidth(attachment % 2 * 20);
    layOut(L"several words {\\H2x;that} take\\Pthree lines or more", attachment);
    ASSERT_EQ(editor.columns().count(), 1);
    const TextEditorColumnBox& frame = column(0).frame;
    const double shares[] = {0, 0.5, 1};
    // The remainder picks left, middle or right: attachment 5 gives 1, a share of 0.5 and an
    // origin of -10.
    EXPECT_DOUBLE_EQ(frame.origin.x, -shares[(attachment - 1) % 3] * source.width());
    EXPECT_GT(frame.height, 3);
    EXPECT_LE(frame.bottom(), editor.paragraphs().last()->lastLine()->textBottom() + 1e-9);
    clickAll();
  }
}

}  // namespace
