/*
 * Checks which characters typed at the start of a paragraph count as a list label.
 * findListLabelEnd looks for the label's end, and detectAutoList makes a TypedLabel from that
 * place. The helper read joins both steps into one string for the table, and gives "text" when
 * either finds no label.
 */
#include "tests/kxmd/text/model/lists/numbered_text.h"

namespace {

using Labels = NumberedText;

// The label as a list writes it, a bar, and the text behind it.
std::wstring read(const TextEditor& editor, LabelSeparator separator) {
  const std::optional<TextEditorLocation> end = findListLabelEnd(editor, 0, separator);
  const std::optional<TypedLabel> label = end ? detectAutoList(*end) : std::nullopt;
  if (!label) return L"text";
  std::wstring result;
  for (int i = 0; i < label->state.depth; ++i) result += label->state.labelText(i).view();
  result += L'|';
  for (TextEditorLocation at = label->end; !at.getFragment()->endsParagraph(); at = at.next(LineEnds::Skip))
    result += at.getFragment()->text().view();
  return result;
}

TEST_F(Labels, AreReadFromWhatWasTyped) {
  // Nine digits pass and ten do not; 0 passes and 01 does not. Of twelve dashes, ten become the
  // label and two stay in the text. Percent codes are resolved first, so %%% is a label of one
  // percent sign.
  const struct {
    const wchar_t* typed;
    const wchar_t* read;
  } cases[] = {
      {L"1. x/", L"1.|x"},
      {L"2.1.>x/", L"2.1.|x"},
      {L"a) x/", L"a)|x"},
      {L"zz. x/", L"zz.|x"},
      {L"(iv) x/", L"(iv)|x"},
      {L"\u2022 x/", L"\u2022|x"},
      {L"%%% x/", L"%|x"},
      {L"%%D x/", L"\u00B0|x"},
      {L"\uFF11\uFF12\uFF0E\u3000x/", L"\uFF11\uFF12\uFF0E|x"},
      {L"0. x/", L"0.|x"},
      {L"01. x/", L"text"},
      {L"1 x/", L"text"},
      {L"1a. x/", L"text"},
      {L"1.x/", L"text"},
      {L") x/", L"text"},
      {L"\u00E9. x/", L"text"},
      {L"\u00B2 x/", L"text"},
      {L" 1. x/", L"text"},
      {L"999999999. x/", L"999999999.|x"},
      {L"1234567890. x/", L"text"},
      {L"abcdefg. x/", L"text"},
      {L"---------- x/", L"----------|x"},
      {L"------------ x/", L"----------|-- x"},
  };
  for (const auto& one : cases) {
    loadPlain(one.typed);
    EXPECT_EQ(read(editor, LabelSeparator::AnyBlank), one.read) << text::toUtf8(one.typed);
  }
  // Under Tab a blank behind the label is not enough, though AnyBlank accepts the same "1. x/" in
  // the table.
  loadPlain(L"  1.>x/");
  EXPECT_EQ(read(editor, LabelSeparator::Tab), L"1.|x");
  loadPlain(L"1. x/");
  EXPECT_EQ(read(editor, LabelSeparator::Tab), L"text");
}

TEST_F(Labels, KeepWhatTheyLookLikeApartFromTheirText) {
  loadPlain(L"1. x/");
  // Fragment 3 lies behind "1", "." and the blank, so the selection covers the label but not x.
  const TextEditorLocation text(editor, 0, 0, 3);
  editor.setSelectionRange(editor.startLocation(), text);
  editor.selection()->setBold(true);
  editor.selection()->setHeight(2);
  const std::optional<TypedLabel> label = detectAutoList(text);
  ASSERT_TRUE(label);
  const TextEditorNumberingAttributes& attributes = label->state.levels[0].attributes;
  EXPECT_EQ(attributes.height(), 2);
  // The height was changed on the label, so it no longer follows the text; the colour was left
  // alone and still does.
  EXPECT_FALSE(attributes.follows[TextEditorNumberingAttributes::kHeight]);
  EXPECT_TRUE(attributes.follows[TextEditorNumberingAttributes::kColor]);
}

}  // namespace
