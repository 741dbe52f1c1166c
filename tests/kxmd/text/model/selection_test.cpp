/*
 * Checks what a selection answers about its text and what it changes there. The steps mostly load
 * a text, select between two offsets counted from 1, and call a getter or setter on that
 * selection. Since each change stays in the text, later expectations in a test build on earlier
 * ones. The last group does the same for list paragraphs, where the label's fragments come before
 * the text and take up offsets of their own.
 */
#include "tests/kxmd/text/model/loaded_model.h"

namespace {

using Selected = LoadedModel;

TEST_F(Selected, AnswersOnlyWhatAllOfItHas) {
  load(L"abcd/e/");
  // After these four calls a, b and c are underlined, a and b are narrow, c and d are in Arial,
  // and a alone has height 3.
  select(1, 4).setUnderline(true);
  select(1, 3).setWidthFactor(0.5);
  select(3, 5).setFont(L"Arial", false);
  select(1, 2).setHeight(3);
  EXPECT_EQ(select(1, 4).getUnderline(), true);
  // The c is underlined and the d isn't, so there is no common answer.
  EXPECT_EQ(select(3, 5).getUnderline(), std::nullopt);
  EXPECT_EQ(select(1, 3).getWidthFactor(), 0.5);
  EXPECT_EQ(select(2, 4).getWidthFactor(), std::nullopt);
  EXPECT_EQ(select(2, 4).getFont(), std::nullopt);
  EXPECT_EQ(select(3, 5).getFont(), L"Arial");
  // Height doesn't follow the rule of the others: only the a was given 3, yet the mixed selection
  // answers 3 and not nothing.
  EXPECT_EQ(select(1, 5).getHeight(), 3);
  select(4, 5).setUnderline(true);
  EXPECT_EQ(select(1, 6).getUnderline(), true);  // the paragraph's end shows no line

  editor.paragraphAt(0)->format.alignment = 2;
  EXPECT_EQ(select(1, 5).getAlignment(), 2);
  EXPECT_EQ(select(1, 7).getAlignment(), std::nullopt);
  // Paragraph settings reach whole paragraphs. Offset 6 lies just before the e, and that is enough
  // for the second paragraph to take the spacing too.
  select(2, 6).setLineSpacing({3, 1.5});
  EXPECT_EQ(select(1, 7).getLineSpacing(), (TextEditorLineSpacing{3, 1.5}));
}

TEST_F(Selected, IsBoldWhereItsFontsCanBe) {
  load(L"abcd/");
  select(1, 3).setFont(L"Arial", false);
  select(3, 4).setFont(L"Times", false);
  select(4, 5).setFont(L"txt", true);
  select(1, 5).setBold(true);
  // Offsets 1 and 2 are Arial, 3 is Times and 4 is the SHX font, which has no bold to offer. The
  // answer tells apart a selection with several fonts from one whose single font gives no clear
  // yes.
  const auto bold = [&](int from, int end) { return select(from, end).getBold(); };
  EXPECT_EQ(bold(1, 3).value, true);
  EXPECT_FALSE(bold(2, 4).fontUniform);
  EXPECT_FALSE(bold(2, 4).value);
  EXPECT_EQ(bold(3, 5).value, true);  // the last one doesn't count
  EXPECT_FALSE(bold(4, 5).value);
  EXPECT_TRUE(bold(4, 5).fontUniform);
  // Now a and b differ in weight but still share their font.
  select(1, 2).setBold(false);
  EXPECT_FALSE(bold(1, 3).value);
  EXPECT_TRUE(bold(1, 3).fontUniform);
}

TEST_F(Selected, KeepsTheFontOfSignsThatTheNewOneLacks) {
  load(L"a\u0416bcd/");
  // These two fragments hold codes in place of a single letter, %%D for the degree sign and %%%
  // for the percent sign. The font must be judged by the sign that is meant and not by the letters
  // of the code.
  editor.paragraphAt(0)->lineAt(0)->fragmentAt(2)->setText(L"%%D");
  editor.paragraphAt(0)->lineAt(0)->fragmentAt(3)->setText(L"%%%");
  // Gives every fragment the same known font first, which the Cyrillic letter and the degree sign
  // then keep.
  select(1, 6).setFont(L"Kestrel Sans", false);
  select(1, 6).setFont(L"Symbol", false);
  select(1, 6).setCharset(2, L"Symbol");
  std::wstring changed;
  for (const auto& fragment : editor.paragraphAt(0)->lineAt(0)->fragments) {
    const TextEditorCharAttributes& attributes = *fragment->attributes();
    // The charset may change only where the named font was really taken.
    EXPECT_EQ(attributes.font() == L"Symbol", attributes.charset() == 2);
    if (attributes.font() == L"Symbol") changed += fragment->text().view();
  }
  EXPECT_EQ(changed, L"a%%%d");
}

TEST_F(Selected, AsksOnlyVisibleCharactersForTheirFont) {
  load(L"a\t|b/c/");
  // Offsets 1 to 6 take in the tab and a paragraph end besides the letters. Neither may make the
  // answer mixed or bring in an SHX font.
  select(1, 6).setFont(L"Kestrel Sans", false);
  EXPECT_EQ(editor.selection()->getFont(), L"Kestrel Sans");
  EXPECT_FALSE(editor.selection()->hasShxFont());
  editor.selection()->resetCharFormat();
  EXPECT_EQ(contents(), L"a\tb\\Pc\\P");
}

TEST_F(Selected, CanBecomeAStackWithOneSeparatorOrMore) {
  // A backslash takes the separator's role away: 1\#2 can't be stacked, while 1\#2#3 can, by its
  // second sign. A separator alone has nothing to stack, and a paragraph end in between rules it
  // out.
  const struct {
    const wchar_t* text;
    bool can;
  } cases[] = {{L"1#2/", true},    {L"12/", false},     {L"#/", false},    {L"#\\/", false},
               {L"1\\#2/", false}, {L"1\\#2#3/", true}, {L"1#/2/", false}, {L"1#\\/2/", false}};
  for (const auto& one : cases) {
    load(one.text);
    const int end = editor.lastParagraphEnd().charOffset(TextSide::Start);
    EXPECT_EQ(select(1, end).canStack(), one.can) << text::toUtf8(one.text);
  }
}

TEST_F(Selected, KnowsSuperscriptsAndSubscripts) {
  load(L"abc/d/");
  // Turns the a into a stack, which from here on takes one offset, just as the letter did.
  TextEditorStack& stack = *editor.startLocation().getFragment()->makeStack();
  stack.setSeparator(L'^');
  const auto state = [&](int from, int end) {
    select(from, end);
    return std::string(editor.canToggleSuperSubscript() ? "can " : "") +
           (editor.isSuperscriptSelected() ? "super" : "") + (editor.isSubscriptSelected() ? "sub" : "");
  };
  stack.setUpper(L"2");
  EXPECT_EQ(state(1, 2), "can super");
  EXPECT_TRUE(select(1, 2).isSingleStack());
  EXPECT_FALSE(select(1, 3).isSingleStack());
  // More text beside the stack still allows the toggle as long as it stays in one paragraph; from
  // 2 to 6 the selection crosses a paragraph end.
  EXPECT_EQ(state(1, 4), "can ");
  EXPECT_EQ(state(2, 6), "");
  // With both halves filled the stack is neither superscript nor subscript, and can't be toggled.
  stack.setLower(L"3");
  EXPECT_EQ(state(1, 2), "");
  stack.setUpper({});
  EXPECT_EQ(state(1, 2), "can sub");
  select(1, 4).toUpper();
  EXPECT_EQ(textOf(editor), L"^3BC/d/");
}

TEST_F(Selected, KnowsWholeParagraphsAndFields) {
  load(L"ab/<123>c/d/");
  const auto isWhole = [&](int from, int end, int paragraph) {
    select(from, end);
    return editor.isParagraphFullySelected(paragraph);
  };
  // The paragraph's own end at offset 3 needn't be selected for it to count as whole.
  EXPECT_TRUE(isWhole(1, 3, 0));
  EXPECT_FALSE(isWhole(1, 2, 0));
  EXPECT_FALSE(isWhole(2, 5, 0));
  EXPECT_TRUE(isWhole(2, 7, 1));
  select(4, 5);
  EXPECT_TRUE(editor.isSelectionSingleField());
  select(4, 6);
  EXPECT_FALSE(editor.isSelectionSingleField());

  load(L"a |<123>b |<4>/");
  const TextEditorLocation field(editor, 0, 1), behind(editor, 0, 1, 3);
  // The range is given with its end first and begins on the line before the field. The step across
  // the line break must not count as further text.
  editor.setSelectionRange(behind, field.previous(LineEnds::Stop));
  EXPECT_TRUE(editor.isSelectionSingleField());
}

// A list paragraph whose label is a bullet and a number.
class Labelled : public Selected {
 protected:
  // The label comes out as a bullet, "aa", a full stop and a tab. These are five fragments, so the
  // text itself starts at offset 6. The letters run out at 26, which makes 27 "aa".
  Labelled() {
    load(L"ab/c/");
    ListNumberingState& state = editor.paragraphAt(0)->listState;
    state.depth = 2;
    state.levels[0].setNumberingType(kBullet);
    state.levels[1].setNumberingType(kLowerLetters);
    state.counters[1] = 27;
    editor.paragraphAt(0)->buildListLabel();
    state.labelLength = 5;
  }
  const TextEditorCharAttributes& labelPart(int index) const {
    return *editor.paragraphAt(0)->lineAt(0)->fragmentAt(index)->attributes();
  }
};

TEST_F(Labelled, LabelsFollowTheTextButForWhatIsTheirOwn) {
  EXPECT_EQ(textOf(editor), L"\u00B7aa.\tab/c/");
  // Only "ab" is selected, and the label behind these checks lies outside the selection. It takes
  // over height and font from the text, but not the underline, and the bullet keeps the symbol
  // font without which it would be another sign.
  select(6, 8).setHeight(4);
  select(6, 8).setFont(L"Arial", false);
  select(6, 8).setUnderline(true);
  EXPECT_EQ(labelPart(0).font(), L"Symbol");
  EXPECT_EQ(labelPart(0).charset(), 2);
  EXPECT_EQ(labelPart(1).font(), L"Arial");
  EXPECT_EQ(labelPart(4).height(), 4);
  EXPECT_FALSE(labelPart(1).isUnderline());

  // What was a bullet doesn't keep its font as a letter.
  ListLevelFormat& level = editor.paragraphAt(0)->listState.levels[0];
  level.setNumberingType(kUpperLetters);
  editor.refreshListLabelAttributes(0);
  EXPECT_EQ(labelPart(0).font(), L"Arial");

  // Following can be switched off for one level and one attribute: the first level stays at height
  // 4 while the second goes to 5.
  level.attributes.follows[TextEditorNumberingAttributes::kHeight] = false;
  select(6, 8).setHeight(5);
  EXPECT_EQ(labelPart(0).height(), 4);
  EXPECT_EQ(labelPart(2).height(), 5);
}

TEST_F(Labelled, ResetsLeaveBulletsReadableAndListsOut) {
  select(1, 8).resetCharFormat();
  EXPECT_EQ(labelPart(0).font(), L"Symbol");
  // The label is selected too, but its "aa" is made by numbering and stays in small letters.
  select(1, 8).toUpper();
  EXPECT_EQ(textOf(editor), L"\u00B7aa.\tAB/c/");

  editor.paragraphAt(0)->format.leftIndent = 5;
  // Resetting the paragraph removes its label, so the place before the B moves from index 6 to
  // index 1 and the selection has to move with it.
  select(7, 9).resetParagraphFormat();
  EXPECT_EQ(textOf(editor), L"AB/c/");
  EXPECT_TRUE(editor.paragraphAt(0)->hasDefaultFormat());
  EXPECT_EQ(editor.selection()->start(), TextEditorLocation(editor, 0, 0, 1));
}

TEST_F(Labelled, NumbersCountInLetters) {
  // Letters have no zero, so 0 gives an empty text there but "0" in digits. The count goes on with
  // two letters after z: 702 is 26 * 26 + 26, the last of them, "zz".
  const struct {
    unsigned value, type;
    const wchar_t* text;
  } cases[] = {{1, kLowerLetters, L"a"},
               {26, kUpperLetters, L"Z"},
               {702, kLowerLetters, L"zz"},
               {0, kLowerLetters, L""},
               {0, kDecimal, L"0"},
               {120, kDecimal, L"120"},
               {12, kWideDecimal, L"\uFF11\uFF12"}};
  for (const auto& one : cases) EXPECT_EQ(formatListNumber(one.value, one.type), one.text);
}

}  // namespace
