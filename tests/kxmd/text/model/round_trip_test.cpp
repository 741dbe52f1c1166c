/*
 * Checks that contents survive being loaded, laid out and written back. written loads a text and
 * returns what the editor writes; plainText gives what a reader would see. The tests compare the
 * result with the source where that is already in the written form, and otherwise with a second
 * writing after a commit, which must not change anything further.
 */
#include "host/kxcore/documents.h"
#include "kxdb/text_style.h"
#include "tests/kxmd/text/model/loaded_model.h"
#include "tests/support/random_numbers.h"

namespace {

// Contents that are loaded, laid out and written back.
class RoundTrip : public LoadedModel {
 protected:
  RoundTrip() {
    // The style is set before a test loads text with it, so that runs in the contents are measured
    // against a known font.
    const KxDbObjectPointer<KxDbTextStyleTableRecord> style(drawing.database->textstyle(), KxDb::kForWrite);
    style->setTypeface(L"Arial");
    style->setPitch(2);
    style->setFamily(2);
  }

  std::wstring written(std::wstring_view text, PercentSigns percentSigns = PercentSigns::Keep) {
    KxDbMText source;
    source.setTextStyle(drawing.database->textstyle());
    source.setTextHeight(2.5);
    source.setWidth(20);
    // Indexes 0 to 2 have a field, and the last one shows nothing. A text may use fewer of them or
    // name an index that does not exist.
    source.setContents(text, {field(L"A"), field(L"long value"), field(L"")});
    editor.loadFromMText(source, percentSigns);
    return contents();
  }

  std::wstring plainText() const {
    KxString plain;
    editor.mtext()->text(plain);
    return std::wstring(plain.view());
  }
};

TEST_F(RoundTrip, GivesTheSameContents) {
  // These texts are in the form that the editor itself writes, with field markers numbered from 0
  // in the order of the text, so they can be compared as they are.
  for (const wchar_t* text :
       {L"ab\\P", L"a{\\Lb}\\Pc\\P", L"a{\\fArial|b1|i0|c0|p34;b}\\P",
        L"\\pxi-1,l2,qc,t4,D.8;a\\Pb\\P\\pq*,tz;c\\P", L"{\\H0.7x;\\S1/2;}\\P", L"{\\H0.7x;\\S1~.2;}\\P",
        L"{\\H0.7x;\\S1~\\~2;}\\P", L"{\\H0.7x;\\S1~%<\\_FldIdx 0>%;}%<\\_FldIdx 1>%\\P", L"\\A1;a\\P",
        L"a{\\fArial|b1|i0|c0|p34;b\\Lc}d\\P", L"{\\fArial|b1|i0|c0|p34;a\\Pb}\\P", L"\\P",
        L"%<\\_FldIdx 0>%b{\\L%<\\_FldIdx 1>%}%<\\_FldIdx 2>%\\P", L"a\\P\\P", L"a\\Nb\\P", L"a\\Xb\\P",
        L"C:\\\\P", L"\\{\\}\\~%%d%%%\tx\\P",
        L"{\\C3;a\\C1;\\c255;b\\Ftxt,hztxt|c134;c\\Q15;\\T1.5;\\W0.8;\\H2x;d}\\P"})
    EXPECT_EQ(written(text), text);
}

TEST_F(RoundTrip, KeepsStacksOfAnyLengthAndText) {
  load(L"a/");
  // Turns the letter a into a stack, which still counts as one character.
  TextEditorStack& stack = *editor.startLocation().getFragment()->makeStack();
  stack.setUpper(std::wstring(10000, L'x'));
  // Stack text has escapes of its own: the backslash before S is taken as one and disappears,
  // while the last one has nothing behind it and stays.
  stack.setLower(L"C:\\Some\\");
  editor.commit();
  EXPECT_EQ(plainText(), std::wstring(10000, L'x') + L"/C:Some\\");
  const std::wstring written = contents();
  editor.commit();
  EXPECT_EQ(contents(), written);
}

// The values of the fields hold a slash, a semicolon or nothing.
TEST_F(RoundTrip, KeepsFieldsInStacks) {
  const wchar_t* text = L"{\\H0.7x;\\S%<\\_FldIdx 0>% x%<\\_FldIdx 1>%/2%<\\_FldIdx 2>%;}%<\\_FldIdx 3>%\\P";
  KxDbMText source;
  source.setTextHeight(1);
  source.setContents(text, {field(L"1/2"), field(L"a;\\b"), field({}), field(L"z")});
  editor.loadFromMText(source, PercentSigns::Keep);
  // Written once before and once after a commit, because the fields must survive both the loading
  // and the new layout.
  EXPECT_EQ(contents(), text);
  editor.commit();
  EXPECT_EQ(contents(), text);
  EXPECT_EQ(plainText(), L"1/2 xa;\\b/2z");

  TextEditorStack& stack = *editor.startLocation().getFragment()->stack();
  // Field values stand in the stack's text with semicolons and backslashes escaped, so that they
  // do not end the stack or vanish.
  EXPECT_EQ(stack.upper(), L"1/2 xa\\;\\\\b");
  // The whole stack is one character, so offsets 1 to 2 cover it. The x typed between the fields
  // is raised, but the value a of the field is not.
  select(1, 2).toUpper();
  EXPECT_EQ(stack.upper(), L"1/2 Xa\\;\\\\b");
  // Both values are still found in the new text, so their fields stay and the text between them is
  // replaced.
  stack.setUpper(L"1/2 - a\\;\\\\b");
  EXPECT_EQ(contents(),
            L"{\\H0.7x;\\S%<\\_FldIdx 0>% - %<\\_FldIdx 1>%/2%<\\_FldIdx 2>%;}%<\\_FldIdx 3>%\\P");
  // The value 1/2 no longer occurs, so its field is dropped and 1/3 becomes plain text with an
  // escaped slash. The fields behind it move down by one index.
  stack.setUpper(L"1/3 - a\\;\\\\b");
  editor.commit();
  EXPECT_EQ(contents(), L"{\\H0.7x;\\S1\\/3 - %<\\_FldIdx 0>%/2%<\\_FldIdx 1>%;}%<\\_FldIdx 2>%\\P");
}

TEST_F(RoundTrip, KeepsHeightsWhileTheyChangeOften) {
  const double heights[] = {3.7, 1.3, 5.1, 0.9, 11};
  std::wstring text = L"{";
  // There is no blank in the text, so all 500 letters stay on one line and fragment i is letter i.
  for (int i = 0; i < 500; ++i) text += text::format(L"\\H%.1f;a", heights[i % 5]);
  written(text + L"}");
  for (int i = 0; i < 100; ++i) {
    // Changes every third letter, the last at index 297, and commits each time, so the heights are
    // worked out again a hundred times.
    select(1 + i * 3, 2 + i * 3).setHeight(heights[i % 5]);
    editor.commit();
  }
  // Letters from 300 on were not touched and must have kept their heights; the tolerance leaves
  // room for rounding.
  for (int i = 300; i < 500; ++i)
    EXPECT_NEAR(editor.paragraphAt(0)->lineAt(0)->fragmentAt(i)->attributes()->height(), heights[i % 5],
                1e-5);
}

// Whatever contents say, once written they stay as they are.
TEST_F(RoundTrip, SettlesAfterOneWriting) {
  // Whole codes are mixed with fragments of codes, so that neighbours can form new ones: \U+
  // followed by 005C names a backslash. Index 7 has no field, and an index may turn up more than
  // once in a text. Paragraph ends and braces are listed twice to be drawn more often.
  const wchar_t* const pieces[] = {L"%",
                                   L"%%",
                                   L";",
                                   L"~",
                                   L",",
                                   L"D",
                                   L"005C",
                                   L"\\U+",
                                   L"\\Hx;",
                                   L"\\pi",
                                   L"%<\\_FldIdx 0>%",
                                   L"%<\\_FldIdx 1>%",
                                   L"%<\\_FldIdx 2>%",
                                   L"%<\\_FldIdx 7>%",
                                   L"a",
                                   L"b c",
                                   L" ",
                                   L"墙面",
                                   L"\\P",
                                   L"\\P",
                                   L"\\N",
                                   L"\\X",
                                   L"\\~",
                                   L"\\t",
                                   L"\t",
                                   L"\\\\",
                                   L"\\{",
                                   L"\\}",
                                   L"{",
                                   L"}",
                                   L"{",
                                   L"}",
                                   L"%%d",
                                   L"%%%",
                                   L"%%065",
                                   L"\n",
                                   L"\\U+00E9",
                                   L"\\L",
                                   L"\\l",
                                   L"\\O",
                                   L"\\o",
                                   L"\\K",
                                   L"\\k",
                                   L"\\Q15;",
                                   L"\\Q350;",
                                   L"\\T1.5;",
                                   L"\\W0.75;",
                                   L"\\H3;",
                                   L"\\H0.5x;",
                                   L"\\H2x;",
                                   L"\\H1.3333x;",
                                   L"\\C1;",
                                   L"\\C256;",
                                   L"\\C30;\\c99;",
                                   L"\\fArial|b1|i0|c0|p34;",
                                   L"\\Ftxt|c0;",
                                   L"\\Ftxt,hztxt|c134;",
                                   L"\\S1/2;",
                                   L"\\S%<\\_FldIdx 0>%/%<\\_FldIdx 1>%;",
                                   L"\\S%<\\_FldIdx 7>%^2;",
                                   L"\\S+1^-2;",
                                   L"\\S1#2;",
                                   L"\\S1~,25;",
                                   L"\\Sa\\/b/c\\;d;",
                                   L"{\\H0.7x;\\S1/2;}",
                                   L"\\S",
                                   L"\\",
                                   L"\\pqc;",
                                   L"\\pi1,l2;",
                                   L"\\pxi-1.5,l1.5,t3;",
                                   L"\\pr1,b0.5,a0.25;",
                                   L"\\psm1.5;",
                                   L"\\pse1;",
                                   L"\\ps*,q*,tz;",
                                   L"\\pt2,c4,r6,D.8,D,10,D 12;",
                                   L"\\Unknown"};
  RandomNumbers random;
  for (int round = 0; round < 10000; ++round) {
    // The alignment code is put at the front alone, in about a quarter of the texts.
    std::wstring text = random() % 4 == 0 ? L"\\A1;" : L"";
    // Takes 0 to 19 pieces, so an empty text occurs too.
    for (std::size_t i = random() % 20; i > 0; --i) text += pieces[random() % std::size(pieces)];
    // The first writing may tidy up what was put together at random, so it is the measure for the
    // second one, not the text itself.
    const std::wstring once = written(text, PercentSigns::Escape);
    const std::wstring shown = plainText();
    editor.commit();
    // Stops at the first difference and prints the text that caused it.
    ASSERT_EQ(contents(), once) << text::toUtf8(text);
    ASSERT_EQ(plainText(), shown) << text::toUtf8(text);
  }
}

}  // namespace
