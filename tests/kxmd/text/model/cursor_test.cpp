/*
 * Exercises typing, deleting and splitting at the model's cursor, and the attributes that typed
 * text gets. A loaded text can hold the caret as ^, a wrap as | and a field between < and >, and
 * textWithCaret() gives the model back in that notation. Typed text takes the attributes that the
 * cursor holds; syncInsertionAttributes() fetches them from the text at the caret, so it has to
 * run between moving the caret and insertText().
 */
#include "tests/kxmd/text/model/loaded_model.h"

namespace {

using Cursor = LoadedModel;

TEST_F(Cursor, DeletesOnBothSides) {
  // The cases keep four rules: a field goes as a whole, a deletion beside a wrap takes the
  // character across it, deleting a break joins two paragraphs, and neither the start of the text
  // nor the last paragraph end can be passed.
  const struct {
    const wchar_t *text, *forward, *backward;
  } cases[] = {
      {L"ab^cd/", L"ab^d/", L"a^cd/"},
      {L"^ab/", L"^b/", L"^ab/"},
      {L"ab^/", L"ab^/", L"a^/"},
      {L"ab ^|cd/", L"ab |^d/", L"ab^|cd/"},
      {L"ab |^cd/", L"ab |^d/", L"ab^|cd/"},
      {L"ab ^/cd/", L"ab ^cd/", L"ab^/cd/"},
      {L"ab^/cd |ef/g/", L"ab^cd |ef/g/", L"a^/cd |ef/g/"},
      {L"ab/^cd |ef/g/", L"ab/^d |ef/g/", L"ab^cd |ef/g/"},
      {L"a/^/b/", L"a/^b/", L"a^/b/"},
      {L"^/b/", L"^b/", L"^/b/"},
      {L"a^<123>b/", L"a^b/", L"^<123>b/"},
      {L"a<123>^<4>/", L"a<123>^/", L"a^<4>/"},
      {L"a ^|<123>b/", L"a |^b/", L"a^|<123>b/"},
  };
  for (const auto& one : cases) {
    load(one.text);
    editor.cursor().deleteChar(true);
    EXPECT_EQ(textWithCaret(), one.forward) << text::toUtf8(one.text);
    // Loaded anew, because the deletion above has changed the model.
    load(one.text);
    editor.cursor().deleteChar(false);
    EXPECT_EQ(textWithCaret(), one.backward) << text::toUtf8(one.text);
  }
}

TEST_F(Cursor, LosesNoLetterWhoseCommitWasPutOff) {
  load(L"ab^ |<12>cd/");
  KxDbMText& copy = *editor.mtext();
  editor.cursor().syncInsertionAttributes();
  editor.cursor().insertText(L"x");
  editor.putOffCommit();
  EXPECT_EQ(editor.mtext()->contents(), L"abx 12cd\\P");
  EXPECT_TRUE(editor.awaitsLayout());

  // The second letter arrives while the first still waits for its layout. A layout that comes from
  // elsewhere, here through the mtext, must end the wait and keep both letters, the caret, the
  // wrap and the field.
  editor.cursor().insertText(L"y");
  editor.putOffCommit();
  copy.setTextHeight(2);
  copy.actualWidth();  // lays it out
  EXPECT_EQ(textWithCaret(), L"abxy^ |<12>cd/");
  EXPECT_FALSE(editor.awaitsLayout());
}

TEST_F(Cursor, KeepsTheFormatOfTheParagraphThatIsNotEmpty) {
  const auto alignmentAfter = [&](const wchar_t* text, bool forward) {
    load(text);
    editor.paragraphAt(0)->format.alignment = 2;
    editor.paragraphAt(1)->format.alignment = 3;
    editor.cursor().deleteChar(forward);
    EXPECT_EQ(editor.paragraphCount(), 1);
    return editor.paragraphAt(0)->format.alignment;
  };
  EXPECT_EQ(alignmentAfter(L"a^/b/", true), 2);
  EXPECT_EQ(alignmentAfter(L"a/^b/", false), 2);
  // An empty first paragraph gives way to the alignment 3 of the second; in the cases above its
  // text keeps 2 from either side of the break.
  EXPECT_EQ(alignmentAfter(L"^/b/", true), 3);
}

TEST_F(Cursor, SplitsParagraphs) {
  const struct {
    const wchar_t *text, *split;
  } cases[] = {
      {L"ab^cd |ef/", L"ab/cd |ef/"}, {L"ab ^|cd/", L"ab /cd/"}, {L"ab^/", L"ab//"}, {L"^ab/", L"/ab/"}};
  for (const auto& one : cases) {
    load(one.text);
    editor.paragraphAt(0)->format.leftIndent = 3;
    editor.cursor().insertParagraphBreak();
    EXPECT_EQ(textOf(editor), one.split);
    EXPECT_EQ(editor.paragraphAt(1)->format.leftIndent, 3);
  }
}

TEST_F(Cursor, TypesWithTheAttributesOfTheTextBeforeIt) {
  load(L"ab/c/");
  select(1, 2);
  editor.selection()->setUnderline(true);
  const auto typesUnderlined = [&](int offset) {
    TextEditorLocation caret(editor);
    caret.setCharOffset(offset, TextSide::Start);
    editor.setCaret(caret);
    editor.cursor().syncInsertionAttributes();
    return *editor.cursor().getUnderline();
  };
  EXPECT_TRUE(typesUnderlined(1));  // nothing is before it
  EXPECT_TRUE(typesUnderlined(2));
  EXPECT_FALSE(typesUnderlined(3));

  typesUnderlined(2);
  editor.cursor().insertText(L"x");
  editor.autoCaps = true;
  editor.cursor().insertText(L"y");
  editor.cursor().insertText(L"");
  EXPECT_EQ(contents(), L"{\\LaxY}b\\Pc\\P");

  // A count of 1 lets one sync pass without effect, so the underline just turned off survives it.
  // The next sync reads the underlined text before the caret again.
  editor.cursor().syncSkipCount = 1;
  editor.cursor().setUnderline(false);
  editor.cursor().syncInsertionAttributes();
  EXPECT_FALSE(*editor.cursor().getUnderline());
  editor.cursor().syncInsertionAttributes();
  EXPECT_TRUE(*editor.cursor().getUnderline());
}

TEST_F(Cursor, HasNothingToEditInAModelWithoutText) {
  TextEditorCursor& cursor = editor.cursor();
  cursor.insertText(L"a");
  cursor.insertParagraphBreak();
  cursor.deleteChar(true);
  cursor.deleteChar(false);
  cursor.setAlignment(1);
  cursor.syncInsertionAttributes();
  EXPECT_EQ(cursor.getAlignment(), std::nullopt);
  EXPECT_EQ(editor.paragraphCount(), 0);
}

TEST_F(Cursor, TypesIdeographsInAFontThatHasThem) {
  load(L"/");
  editor.cursor().setFont(L"txt.shx", true);
  // With no big font set, the ideograph goes into another font, but the cursor keeps txt.shx for
  // the a that follows. Once a big font is set, the ideograph stays in txt.shx.
  editor.cursor().insertText(L"\u5899");
  editor.cursor().insertText(L"a");
  editor.cursor().setBigFont(L"hztxt.shx");
  editor.cursor().insertText(L"\u5899");
  const TextEditorLine& line = *editor.paragraphAt(0)->lineAt(0);
  EXPECT_EQ(line.fragmentAt(0)->attributes()->font(), L"Kestrel Song");
  EXPECT_EQ(line.fragmentAt(1)->attributes()->font(), L"txt.shx");
  EXPECT_EQ(line.fragmentAt(2)->attributes()->font(), L"txt.shx");
}

TEST_F(Cursor, KnowsNoBoldFontsOfTheHostsOwn) {
  TextEditorCursor& cursor = editor.cursor();
  cursor.setFont(L"txt.shx", true);
  cursor.setBigFont(L"big.SHX");
  cursor.setBold(true);
  // The value itself is empty here, although bold was just asked for; after the change to Arial
  // below there is a value, and it is false.
  EXPECT_FALSE(cursor.getBold().value);
  EXPECT_TRUE(cursor.getBold().fontUniform);
  EXPECT_EQ(*cursor.getFont(), L"txt,big");
  cursor.setFont(L"Arial", false);
  EXPECT_EQ(*cursor.getFont(), L"Arial");
  EXPECT_FALSE(*cursor.getBold().value);
}

}  // namespace
