#include "tests/kxmd/text/model/filled_model.h"

namespace {

class Cursor : public FilledModel {
 protected:
  // Puts the caret at "^" of the text.
  void fillAt(std::wstring text) {
    const std::size_t caret = text.find(L'^');
    text.erase(caret, 1);
    fill(editor, text);
    TextEditorLocation at(editor);
    for (std::size_t i = 0; i < caret; ++i) {
      if (text[i] == L'|')
        at = TextEditorLocation(editor, at.paragraph, at.line + 1);
      else if (text[i] == L'/')
        at = TextEditorLocation(editor, at.paragraph + 1);
      else
        ++at.fragment;
    }
    editor.setCaret(at);
  }
  std::wstring textAtCaret() const {
    std::wstring text = textOf(editor);
    std::size_t position = 0;
    for (TextEditorLocation at = editor.startLocation(); at != editor.anchor();
         at = at.next(LineEnds::Stop)) {
      if (position >= text.size()) return L"outside";
      ++position;
    }
    return text.insert(position, L"^");
  }

  TextEditor editor;
};

TEST_F(Cursor, DeletesOnBothSides) {
  const struct {
    const wchar_t *text, *forward, *backward;
  } cases[] = {
      {L"ab^cd/", L"ab^d/", L"a^cd/"},
      {L"^ab/", L"^b/", L"^ab/"},
      {L"ab^/", L"ab^/", L"a^/"},
      {L"ab^|cd/", L"ab|^d/", L"a^|cd/"},
      {L"ab|^cd/", L"ab|^d/", L"a^|cd/"},
      {L"ab^|/cd/", L"ab|^cd/", L"a^|/cd/"},
      {L"ab^/cd|ef/g/", L"ab^cd|ef/g/", L"a^/cd|ef/g/"},
      {L"ab/^cd|ef/g/", L"ab/^d|ef/g/", L"ab^cd|ef/g/"},
      {L"a/^/b/", L"a/^b/", L"a^/b/"},
      {L"^/b/", L"^b/", L"^/b/"},
  };
  for (const auto& one : cases) {
    fillAt(one.text);
    editor.cursor().deleteChar(true);
    EXPECT_EQ(textAtCaret(), one.forward) << text::toUtf8(one.text);
    fillAt(one.text);
    editor.cursor().deleteChar(false);
    EXPECT_EQ(textAtCaret(), one.backward) << text::toUtf8(one.text);
  }
}

TEST_F(Cursor, KeepsTheFormatOfTheParagraphThatIsNotEmpty) {
  const auto alignmentAfter = [&](const wchar_t* text, bool forward) {
    fillAt(text);
    editor.paragraphAt(0)->format.alignment = 2;
    editor.paragraphAt(1)->format.alignment = 3;
    editor.cursor().deleteChar(forward);
    EXPECT_EQ(editor.paragraphCount(), 1);
    return editor.paragraphAt(0)->format.alignment;
  };
  EXPECT_EQ(alignmentAfter(L"a^/b/", true), 2);
  EXPECT_EQ(alignmentAfter(L"a/^b/", false), 2);
  EXPECT_EQ(alignmentAfter(L"^/b/", true), 3);
}

TEST_F(Cursor, SplitsParagraphs) {
  const struct {
    const wchar_t *text, *split;
  } cases[] = {{L"ab^cd|ef/", L"ab/cd|ef/"}, {L"ab^|cd/", L"ab/cd/"}, {L"ab^/", L"ab//"}, {L"^ab/", L"/ab/"}};
  for (const auto& one : cases) {
    fillAt(one.text);
    editor.paragraphAt(0)->format.leftIndent = 3;
    editor.cursor().insertParagraphBreak();
    EXPECT_EQ(textOf(editor), one.split);
    EXPECT_EQ(editor.paragraphAt(1)->format.leftIndent, 3);
  }
}

TEST_F(Cursor, TypesWithTheAttributesOfTheTextBeforeIt) {
  fill(editor, L"ab/c/");
  select(editor, 1, 2);
  editor.selection()->setUnderline(true);
  const auto typesUnderlined = [&](int offset) {
    select(editor, offset, offset);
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
  EXPECT_EQ(contentsOf(editor), L"{\\LaxY}b\\Pc\\P");

  editor.cursor().syncSkipCount = 1;
  editor.cursor().setUnderline(false);
  editor.cursor().syncInsertionAttributes();
  EXPECT_FALSE(*editor.cursor().getUnderline());
  editor.cursor().syncInsertionAttributes();
  EXPECT_TRUE(*editor.cursor().getUnderline());
}

TEST_F(Cursor, TypesIdeographsInAFontThatHasThem) {
  fill(editor, L"/");
  editor.cursor().setFont(L"txt.shx", true);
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
  EXPECT_FALSE(cursor.getBold().value);
  EXPECT_TRUE(cursor.getBold().fontUniform);
  EXPECT_EQ(*cursor.getFont(), L"txt,big");
  cursor.setFont(L"Arial", false);
  EXPECT_EQ(*cursor.getFont(), L"Arial");
  EXPECT_FALSE(*cursor.getBold().value);
}

}  // namespace
