/*
 * Checks how a model's text is written back as mtext contents: character codes, escapes, paragraph
 * codes, stacks and numbers. Tests load a text, change it through the selection, the paragraphs or
 * a stack, and compare contents() with the exact string. Steps within a test build on one another,
 * because formats stay in the model until the next load.
 */
#include "tests/kxmd/text/model/loaded_model.h"
#include "text/model/format_codes.h"

namespace {

using ContentsWriting = LoadedModel;

TEST_F(ContentsWriting, GivesOnlyWhatChangesFromOneCharacterToTheNext) {
  load(L"abcd/e/");
  EXPECT_EQ(contents(), L"abcd\\Pe\\P");
  // Offsets count from 1, end itself is left out, and a paragraph's end counts as a character: in
  // abcd/e/ the range 3 to 7 is c, d, the break and e.
  const auto change = [&](int from, int end, auto setter) {
    select(from, end);
    setter(*editor.selection());
  };
  change(2, 3, [](auto& text) { text.setUnderline(true); });
  EXPECT_EQ(contents(), L"a{\\Lb}cd\\Pe\\P");
  change(2, 4, [](auto& text) { text.setOblique(15); });
  EXPECT_EQ(contents(), L"a{\\L\\Q15;b\\lc}d\\Pe\\P");
  change(3, 7, [](auto& text) { text.setColor(KxCmEntityColor(KxCmEntityColor::kByACI, 3)); });
  EXPECT_EQ(contents(), L"a{\\L\\Q15;b\\l\\C3;c\\Q0;d\\Pe}\\P");
  change(6, 7, [](auto& text) { text.setColor(KxCmEntityColor(KxCmEntityColor::kByColor, 0x102030)); });
  EXPECT_EQ(contents(), L"a{\\L\\Q15;b\\l\\C3;c\\Q0;d\\P\\C149;\\c3153936;e}\\P");
  change(1, 7, [](auto& text) { text.resetCharFormat(); });
  change(1, 2, [](auto& text) { text.setHeight(2.5); });
  // Heights are written relative to the one in force: a gets 2.5x, and b then 5 / 2.5 = 2x.
  change(2, 3, [](auto& text) { text.setHeight(5); });
  EXPECT_EQ(contents(), L"{\\H2.5x;a\\H2x;b}cd\\Pe\\P");
}

TEST_F(ContentsWriting, KeepsTypedBackslashesAndBraces) {
  load(L"{a}\\/\\P/");
  EXPECT_EQ(contents(), L"\\{a\\}\\\\\\P\\\\P");
  load(L"\\P/");
  select(1, 3);
  editor.selection()->setUnderline(true);
  EXPECT_EQ(contents(), L"{\\L\\\\P}");
  load(L"/");
  EXPECT_EQ(contents(), L"\\P");
}

TEST_F(ContentsWriting, GivesParagraphFormatsInTextHeights) {
  load(L"a/b/c/");
  editor.mtext()->setTextHeight(2.5);
  TextEditorParagraphFormat& first = editor.paragraphAt(0)->format;
  first.leftIndent = 5;
  first.firstIndent = 2.5;
  first.alignment = 2;
  first.tabStops.add(20, 3);
  first.tabStops.add(10, 0);
  editor.paragraphAt(1)->copyFormat(*editor.paragraphAt(0));
  editor.paragraphAt(2)->copyFormat(*editor.paragraphAt(0));
  editor.paragraphAt(2)->format.alignment = 0;
  editor.paragraphAt(2)->format.tabStops.clear();
  // Lengths are divided by the text height, and the first indent counts from the left one: (2.5 -
  // 5) / 2.5 = -1. The second paragraph has the same format and gets no codes, the third gets just
  // its differences.
  EXPECT_EQ(contents(), L"\\pxi-1,l2,qc,t4,D.8;a\\Pb\\P\\pq*,tz;c\\P");

  first = {};
  first.firstIndent = 2.5;
  first.lineSpacing = {3, 1.5};
  EXPECT_EQ(paragraphCodes(first, nullptr, 2.5, true), L"\\pxi1,sm1.5;");
  EXPECT_EQ(paragraphCodes({}, &first, 2.5, false), L"\\pi0,l0,s*;");
  // Nothing can be divided by a height of 0, so the indent is left out while the line spacing
  // stays.
  EXPECT_EQ(paragraphCodes(first, nullptr, 0, true), L"\\pxsm1.5;");
}

TEST_F(ContentsWriting, WritesStacks) {
  load(L"ab/");
  TextEditorStack& stack = *editor.startLocation().getFragment()->makeStack();
  stack.setUpper(L"1/2");
  // This slash has its backslash already and gets no second one, unlike the bare slash in the
  // upper text.
  stack.setLower(L"a\\/b");
  EXPECT_EQ(contents(), L"{\\H0.7x;\\S1\\/2/a\\/b;}b\\P");
  stack.setSeparator(L'~');
  stack.setUpper(L"1");
  stack.setLower(L"2");
  EXPECT_EQ(contents(), L"{\\H0.7x;\\S1~.2;}b\\P");
}

TEST_F(ContentsWriting, FormatsNumbersBriefly) {
  EXPECT_EQ(formatNumber(1), L"1");
  EXPECT_EQ(formatNumber(100), L"100");
  EXPECT_EQ(formatNumber(2.25), L"2.25");
  EXPECT_EQ(formatNumber(1.0 / 3), L"0.333333");
  EXPECT_EQ(formatNumber(0.0000001), L"0");
  EXPECT_EQ(formatNumber(-1), L"-1");
}

}  // namespace
