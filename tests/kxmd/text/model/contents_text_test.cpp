/*
 * Functions that rewrite contents strings are checked against fixed examples: percent signs,
 * characters written as numbers, and breaks at the end. Most need only the string; trimming also
 * needs an editor loaded with the same contents.
 */
#include "text/model/contents_text.h"

#include "tests/kxmd/text/model/loaded_model.h"

namespace {

using ContentsText = LoadedModel;

TEST_F(ContentsText, EscapesPercentSignsAroundFields) {
  const KxString plain = L"5% %%d %<\\_FldIdx 1>% %<\\_FldIdx 0>% %<\\_FldIdx 2>%";
  const KxString escaped = L"5%%% %%d %<\\_FldIdx 1>% %<\\_FldIdx 0>% %%%<\\_FldIdx 2>%%%";
  // With two fields, only the marks of index 0 and 1 are left alone; the one with index 2 is
  // ordinary text, and its signs are escaped.
  EXPECT_EQ(escapePercentSigns(plain, 2), escaped);
  EXPECT_EQ(unescapePercentSigns(escaped, 2), plain);
}

TEST_F(ContentsText, DrawsSignsBehindPercentSigns) {
  // Three signs make one, and a code may follow at once: %%%%%p is a percent sign and then
  // plus-minus.
  EXPECT_EQ(unescapePercentSigns(L"50%%%%%p5%%% 100%%%%%%%%D %%c%%d%%%p", 0),
            L"50%\u00B15% 100%%\u00B0 %%c%%d%p");
}

TEST_F(ContentsText, PutsBackCodesOfCharactersByNumber) {
  KxString contents = L"%%%%%%45! %%%%%%127 %%%%%%31x %%%%%%9\\P";
  restoreNumericPercentCodes(contents);
  // Here 45 and 127 get their short form back, while 31 and 9 stay escaped.
  EXPECT_EQ(contents, L"%%45! %%127 %%%%%%31x %%%%%%9\\P");
}

TEST_F(ContentsText, ReplacesTheFirstOccurrence) {
  KxString text = L"a<>b<>";
  replaceFirst(text, L"<>", L"%s");
  // Without a match the text stays as it is.
  replaceFirst(text, L"x", L"y");
  EXPECT_EQ(text, L"a%sb<>");
}

TEST_F(ContentsText, FoldsWrittenOutCharactersOfTheDrawingOnly) {
  const struct {
    // Backslashes and braces come out escaped, as they would otherwise turn into codes. Zero, too
    // few digits and half of a surrogate pair stay written out.
    const wchar_t *text, *folded;
  } cases[] = {
      {L"a\\U+2104b", L"a\u2104b"},         {L"\\u+00b0", L"\u00B0"},
      {L"\\\\U+0041", L"\\\\U+0041"},  // typed as text
      {L"C:\\U+005CPlan", L"C:\\\\Plan"},   {L"\\U+007Bx\\U+007D", L"\\{x\\}"},
      {L"\\U+0000", L"\\U+0000"},           {L"\\U+21", L"\\U+21"},
      {L"\\U+D83D\\U+DE00", L"\U0001F600"}, {L"\\U+D83D!", L"\\U+D83D!"},
  };
  for (const auto& one : cases) {
    KxString contents = one.text;
    foldUnicodeEscapesInString(contents);
    EXPECT_EQ(contents, one.folded);
  }
}

TEST_F(ContentsText, LosesOnlyTheBreaksAtItsEnd) {
  const struct {
    // In C:\\\\P the backslash is escaped and P is a letter; with one more backslash, a real break
    // follows and goes.
    const wchar_t *contents, *trimmed;
  } cases[] = {
      {L"ab\\P", L"ab"},
      {L"ab\\P\\P\\P", L"ab"},
      {L"a\\P\\Pb c\\P", L"a\\P\\Pb c"},
      {L"{\\La{\\H0.7x;\\S1/2;}\\P}", L"{\\La{\\H0.7x;\\S1/2;}}"},
      {L"\\Pa b{\\H0.7x;\\S1/2;}", L"\\Pa b{\\H0.7x;\\S1/2;}"},
      {L"C:\\\\P", L"C:\\\\P"},  // typed
      {L"C:\\\\\\P", L"C:\\\\"},
      {L"a\\}\\P", L"a\\}"},
      {L"{\\L\\P}", L""},
  };
  for (const auto& one : cases) {
    KxDbMText source;
    source.setContents(one.contents);
    // The editor must hold the same contents as the string to be trimmed.
    editor.loadFromMText(source, PercentSigns::Keep);
    KxString contents = one.contents;
    trimTrailingBreaks(editor, contents);
    EXPECT_EQ(contents, one.trimmed);
  }
}

}  // namespace
