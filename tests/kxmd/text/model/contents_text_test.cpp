#include "text/model/contents_text.h"

#include "tests/kxmd/text/model/filled_model.h"

namespace {

class ContentsText : public FilledModel {};

TEST_F(ContentsText, EscapesPercentSignsAroundFields) {
  const KxString plain = L"5% %%d %<\\_FldIdx 1>% %<\\_FldIdx 0>% %<\\_FldIdx 2>%";
  const KxString escaped = L"5%%% %%d %<\\_FldIdx 1>% %<\\_FldIdx 0>% %%%<\\_FldIdx 2>%%%";
  EXPECT_EQ(escapePercentSigns(plain, 2), escaped);
  EXPECT_EQ(unescapePercentSigns(escaped, 2), plain);
}

TEST_F(ContentsText, PutsBackCodesOfCharactersByNumber) {
  KxString contents = L"%%%%%%45! %%%%%%127 %%%%%%31x %%%%%%9\\P";
  restoreNumericPercentCodes(contents);
  EXPECT_EQ(contents, L"%%45! %%127 %%%%%%31x %%%%%%9\\P");
}

TEST_F(ContentsText, FoldsWrittenOutCharactersOfTheDrawingOnly) {
  const struct {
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
    const wchar_t *model, *contents, *trimmed;
  } cases[] = {
      {L"ab/", L"ab\\P", L"ab"},
      {L"ab///", L"ab\\P\\P\\P", L"ab"},
      {L"a//b|c/", L"a\\P\\Pbc\\P", L"a\\P\\Pbc"},
      {L"ab/", L"{\\La{\\H0.7x;\\S1/2;}\\P}", L"{\\La{\\H0.7x;\\S1/2;}}"},
      {L"/a|b/", L"\\Pa{\\H0.7x;\\S1/2;}", L"\\Pa{\\H0.7x;\\S1/2;}"},
      {L"C:\\P/", L"C:\\\\P", L"C:\\\\P"},
      {L"C:\\/", L"C:\\\\\\P", L"C:\\\\"},
      {L"a}/", L"a\\}\\P", L"a\\}"},
      {L"/", L"{\\L\\P}", L""},
  };
  for (const auto& one : cases) {
    TextEditor editor;
    fill(editor, one.model);
    KxString contents = one.contents;
    trimTrailingBreaks(editor, contents);
    EXPECT_EQ(contents, one.trimmed);
  }
}

}  // namespace
