/*
 * Checks the numbers of the layout: where lines stand and break, how paragraphs align, how far
 * lines and stacks reach, how columns fill and where the caret stops. Unless codes say otherwise,
 * the numbers rest on the base fixture's text height of 2. Settings such as setWidth wait until
 * setContents or a question about the size lays the text out, so tests make them first and read
 * the recorder afterwards. A new layout clears the recorder, so what line() and fragment() return
 * holds only until then.
 */
#include "tests/host/text/mtext_test.h"

namespace {

// A capital takes 1.2 of width here, and a line steps down by 10/3.
class MTextGeometry : public MTextTest {
 protected:
  static constexpr double kStep = 10.0 / 3;

  // at() throws when the layout delivered fewer lines than a test expects, where [] would read
  // past the end.
  const RecordedLine& line(std::size_t i) const { return *recorded.lines().at(i); }
  const RecordedFragment& fragment(std::size_t i) const { return *recorded.fragments().at(i); }
};

TEST_F(MTextGeometry, PlacesLinesByTheAttachment) {
  text.setLocation({100, 50, 0});
  // The first baseline lies 2 below the top: 50 - 2 = 48. AB is 2.4 wide, so centered lines begin
  // 1.2 before x 100 and right ones 2.4. Two lines are 2 + 10/3 high; attachment 4 puts half of
  // that above y 50, and 9 puts the last baseline on it.
  const struct {
    int attachment;
    double left, baseline;  // of the first of two lines
  } cases[] = {
      {1, 100, 48}, {2, 98.8, 48}, {3, 97.6, 48}, {4, 100, 50 + (2 + kStep) / 2 - 2}, {9, 97.6, 50 + kStep}};
  for (const auto& expected : cases) {
    text.setAttachment(expected.attachment);
    text.setContents(L"AB\\PAB");
    EXPECT_NEAR(line(0).left, expected.left, 1e-9) << expected.attachment;
    EXPECT_NEAR(fragment(0).x(), expected.left, 1e-9);
    EXPECT_NEAR(line(0).baseline, expected.baseline, 1e-9) << expected.attachment;
    EXPECT_NEAR(line(1).baseline, expected.baseline - kStep, 1e-9);
  }
  EXPECT_NEAR(text.actualWidth(), 2.4, 1e-9);
  EXPECT_NEAR(text.actualHeight(), 2 + kStep, 1e-9);

  // The attachment is still 9 from the last row, so the text has to stay where it is while its
  // location moves to the top left.
  const double before = line(0).baseline;
  text.setAttachmentMovingLocation(1);
  text.setContents(L"AB\\PAB");
  EXPECT_NEAR(line(0).baseline, before, 1e-9) << "only the place it hangs at has moved";
  EXPECT_NEAR(line(0).left, 97.6, 1e-9);
}

TEST_F(MTextGeometry, BreaksLinesBetweenWords) {
  // Five capitals fit. AB CD fills the 6 exactly and its blank hangs over to 7.2; LONGWORD needs
  // 9.6 but is not broken inside.
  text.setWidth(6);
  text.setContents(L"AB CD EF LONGWORD X");
  EXPECT_EQ(shape(), L"AB CD |EF |LONGWORD |X||");
  EXPECT_NEAR(line(0).width, 7.2, 1e-9) << "the blank hangs over";

  text.setWidth(7.2);
  // AB CDE fills the 7.2 exactly; neither a blank nor an end of line behind it may open a second
  // line.
  for (const wchar_t* end : {L"", L" ", L" \\P", L" \\X"}) {
    text.setContents(std::wstring(L"AB CDE") + end);
    EXPECT_EQ(recorded.lines().size(), 1) << text::toUtf8(end);
  }
  text.setWidth(6);

  // The first line would begin at 5 and end at 4, yet it takes a word, since a line is never left
  // without one.
  text.setContents(L"\\pi2.5,r1;AB CD");
  EXPECT_EQ(shape(), L"AB |CD||");
  EXPECT_NEAR(line(0).left, 5, 1e-9);
  EXPECT_NEAR(line(1).left, 0, 1e-9);

  // Either of two things turns breaking off, though the width is still 6: an editor that isn't
  // multiline, or the text's own setting.
  recorded.isMultiline = false;
  text.setContents(L"AB CD EF");
  EXPECT_EQ(shape(), L"AB CD EF||");
  recorded.isMultiline = true;
  text.setStaysOnOneLine(true);
  text.setContents(L"AB CD EF");
  EXPECT_EQ(shape(), L"AB CD EF||");
}

TEST_F(MTextGeometry, AlignsParagraphs) {
  text.setWidth(10);
  // AB is 2.4 wide: centered in 10 it begins at 3.8, to the right at 7.6. Justifying moves B to
  // 8.8 only in a line that another follows. The blank at a break doesn't count, so the
  // right-aligned A stands at 8.8. A stop at 4 lies at 8: right 8 - 2.4, centered 8 - 1.2, decimal
  // with the point on 8. Without own stops the tab goes to 8, or to a left indent that comes
  // first.
  const struct {
    const wchar_t* contents;
    std::size_t fragment;
    double x;
  } cases[] = {{L"\\pqc;AB", 0, 3.8},    {L"\\pqr;AB", 0, 7.6},    {L"\\pqj;A B CDEFGH", 2, 8.8},
               {L"\\pqj;A B", 2, 2.4},   {L"\\pqd;AB", 1, 8.8},    {L"\\pqr;A BCDEFGHI", 0, 8.8},
               {L"\\ptr4;\tAB", 1, 5.6}, {L"\\ptc4;\tAB", 1, 6.8}, {L"\\ptD.4;\tA.B", 1, 6.8},
               {L"A\tB", 2, 8},          {L"\\pi-1,l1;A\tB", 2, 2}};
  for (const auto& expected : cases) {
    text.setContents(expected.contents);
    EXPECT_NEAR(fragment(expected.fragment).x(), expected.x, 1e-9) << text::toUtf8(expected.contents);
  }
}

TEST_F(MTextGeometry, SpacesLines) {
  // Style e keeps its step whatever the height, a takes it as the least, and m follows the height,
  // so half the height halves the step. Space after and before add up: 1 and 2 text heights make
  // 6.
  const struct {
    const wchar_t* contents;
    double step;
  } cases[] = {{L"A\\PB", kStep},
               {L"A\\P\\pse2;B", 2 * kStep},
               {L"A\\P\\pse1;\\H3x;B", kStep},
               {L"A\\P\\psa1;\\H3x;B", 3 * kStep},
               {L"A\\P\\psa1;\\H.5x;B", kStep},
               {L"A\\P\\psm1;\\H.5x;B", kStep / 2},
               {L"\\pa1;A\\P\\pb2;B", kStep + 6}};
  for (const auto& expected : cases) {
    text.setContents(expected.contents);
    EXPECT_NEAR(line(0).baseline - line(1).baseline, expected.step, 1e-9) << text::toUtf8(expected.contents);
    // The bottom of the first line's box must reach the top of the second's.
    EXPECT_LE(line(0).top() - line(0).height(), line(1).top() + 1e-9) << "no gap for a click to fall into";
  }
}

TEST_F(MTextGeometry, TellsHowHighStacksReach) {
  // The stack is 4.8 high. Set on the baseline it rises by all of that, centered on the text by 2
  // + (4.8 - 2) / 2 = 3.4, and aligned at the top no higher than the text.
  for (const auto& [contents, rise] :
       {std::pair{L"A\\A0;\\S1/2;", 4.8}, {L"A\\A1;\\S1/2;", 3.4}, {L"A\\A2;\\S1/2;", 2}}) {
    text.setContents(contents);
    EXPECT_NEAR(line(0).rise, rise, 1e-9) << text::toUtf8(contents);
    EXPECT_NEAR(line(0).textTop - line(0).baseline, 2, 1e-9);
    EXPECT_NEAR(fragment(1).stack->value3(), 4.8, 1e-9);
  }
}

TEST_F(MTextGeometry, FillsColumns) {
  text.setColumnWidth(5);
  text.setColumnGutterWidth(1);
  text.setHeight(6);
  const auto linesInColumns = [&] {
    std::vector<std::size_t> counts;
    for (const auto& column : recorded.columns) counts.push_back(column->lines.size());
    return counts;
  };
  using Counts = std::vector<std::size_t>;

  // Two lines need 2 + 10/3 = 5.33 of the height 6, a third would need 8.67.
  text.setColumnType(KxDbMText::kStaticColumns);
  text.setColumnCount(2);
  text.setContents(L"A\\PB\\PC\\PD\\PE");
  EXPECT_EQ(linesInColumns(), (Counts{2, 3})) << "the last takes the rest";
  // The second column begins after the first one's width 5 and the gutter 1, and its first
  // baseline is at the top again.
  EXPECT_NEAR(line(2).left, 6, 1e-9);
  EXPECT_NEAR(line(2).baseline, -2, 1e-9);

  text.setColumnType(KxDbMText::kDynamicColumns);
  text.setColumnAutoHeight(true);
  text.setContents(L"A\\PB\\PC\\PD\\PE");
  EXPECT_EQ(linesInColumns(), (Counts{2, 2, 1}));
  // With columns \N goes on in the next one, even though the first has room left.
  text.setContents(L"A\\NB\\PC");
  EXPECT_EQ(linesInColumns(), (Counts{1, 2}));

  text.setColumnAutoHeight(false);
  // A height of 3 holds one line; the last column has no limit of its own and reports the height
  // of its three lines.
  text.setColumnHeight(0, 3);
  text.setContents(L"A\\PB\\PC\\PD");
  EXPECT_EQ(linesInColumns(), (Counts{1, 3}));
  EXPECT_NEAR(text.getManualColumnHeight(1), 2 + 2 * kStep, 1e-9);

  // Without columns \N only ends the paragraph, and all lines share one column.
  text.setColumnType(KxDbMText::kNoColumns);
  text.setContents(L"A\\NB\\PC\\PD");
  EXPECT_EQ(linesInColumns(), (Counts{4}));
}

TEST_F(MTextGeometry, StopsTheCaretAtWords) {
  text.setContents(L"ab  cd\\S1/2;e\\P");
  std::wstring stops;
  for (const RecordedFragment* at : recorded.fragments()) stops += at->isCaretStop ? L'x' : L'.';
  // Stops are at the first letter of each word, at the stack, behind it and at the paragraph's
  // end, but not at blanks.
  EXPECT_EQ(stops, L"x...x.xxx");
}

TEST_F(MTextGeometry, LaysOutWhenItHasTo) {
  text.setContents(L"AB CD");
  const int layouts = recorded.layouts;
  text.setWidth(3);
  EXPECT_EQ(recorded.layouts, layouts) << "a setting alone waits";
  // Asking for the width lays out with the new setting: AB and CD now stand on two lines, and the
  // hanging blank isn't counted.
  EXPECT_NEAR(text.actualWidth(), 2.4, 1e-9);
  EXPECT_EQ(recorded.layouts, layouts + 1);
  text.actualHeight();
  EXPECT_EQ(recorded.layouts, layouts + 1);

  recorded.atEnd = [&] { text.setContents(L"within"); };
  text.setContents(L"X");
  EXPECT_EQ(recorded.layouts, layouts + 2) << "none begins inside another";
}

TEST_F(MTextGeometry, ExplodesIntoRunsInTheWorld) {
  text.setLocation({10, 0, 0});
  text.setRotation(1.5707963267948966);
  EXPECT_NEAR(text.rotation(), 1.5707963267948966, 1e-9);
  text.setContents(L"A{\\H2x;BC}\\PD");
  std::vector<KxDbMTextFragment> runs;
  text.explodeFragments(
      [](const KxDbMTextFragment& run, void* data) {
        // The callback is a plain function and can't capture, so the vector comes through data.
        // Returning 1 asks for the next run.
        static_cast<std::vector<KxDbMTextFragment>*>(data)->push_back(run);
        return 1;
      },
      &runs);
  ASSERT_EQ(runs.size(), 3);
  EXPECT_EQ(runs[1].text, L"BC");
  EXPECT_EQ(runs[1].height, 4);
  // Before the turn BC begins at (1.2, -4), as its height 4 pushes the line's baseline down. A
  // quarter turn makes that (4, 1.2), and the location adds 10 to x.
  EXPECT_TRUE(runs[1].location.isEqualTo({14, 1.2, 0}, {1e-9, 1e-9}));
}

}  // namespace
