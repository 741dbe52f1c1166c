/*
 * Sorts characters into blanks, line breaks, words and punctuation, and finds where runs of them
 * start and end. The sorting rests on the place of a character's ICU category in kOrder, compared
 * with the bounds above that table. Start and end of a run are found by comparing the classes of
 * two neighbours.
 */
#include "text/model/word_classes.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <iterator>

namespace {

constexpr int kFirstSign = 11, kFirstSpace = 22, kLineSeparator = 23, kParagraphSeparator = 24;
constexpr int kUnassigned = 29;

// ICU numbers its categories differently, so the index here is the answer. Moving an entry would
// shift the bounds above.
constexpr int kOrder[] = {
    U_UPPERCASE_LETTER,
    U_LOWERCASE_LETTER,
    U_TITLECASE_LETTER,
    U_MODIFIER_LETTER,
    U_OTHER_LETTER,
    U_NON_SPACING_MARK,
    U_COMBINING_SPACING_MARK,
    U_ENCLOSING_MARK,
    U_DECIMAL_DIGIT_NUMBER,
    U_LETTER_NUMBER,
    U_OTHER_NUMBER,
    U_CONNECTOR_PUNCTUATION,
    U_DASH_PUNCTUATION,
    U_START_PUNCTUATION,
    U_END_PUNCTUATION,
    U_INITIAL_PUNCTUATION,
    U_FINAL_PUNCTUATION,
    U_OTHER_PUNCTUATION,
    U_MATH_SYMBOL,
    U_CURRENCY_SYMBOL,
    U_MODIFIER_SYMBOL,
    U_OTHER_SYMBOL,
    U_SPACE_SEPARATOR,
    U_LINE_SEPARATOR,
    U_PARAGRAPH_SEPARATOR,
    U_CONTROL_CHAR,
    U_FORMAT_CHAR,
    U_SURROGATE,
    U_PRIVATE_USE_CHAR,
    U_UNASSIGNED,
};

bool isPartOfText(WordCharClass one) {
  return one == WordCharClass::Word || one == WordCharClass::Punctuation;
}

WordCharClass classAt(std::wstring_view text, int i) {
  return wordCharClass(text[static_cast<std::size_t>(i)]);
}

}  // namespace

int unicodeGeneralCategory(wchar_t character) {
  if (character < 0 || character > 0x10FFFF) return kUnassigned;
  return static_cast<int>(std::find(std::begin(kOrder), std::end(kOrder), u_charType(character)) - kOrder);
}

WordCharClass wordCharClass(wchar_t character) {
  if (character == L'\r' || character == L'\n') return WordCharClass::LineBreak;
  // As connector punctuation, number 11, it would otherwise split a name in two.
  if (character == L'_') return WordCharClass::Word;
  const int category = unicodeGeneralCategory(character);
  if (category < kFirstSign) return WordCharClass::Word;
  if (category < kFirstSpace) return WordCharClass::Punctuation;
  if (category == kLineSeparator || category == kParagraphSeparator) return WordCharClass::LineBreak;
  // Blanks, controls such as the tab, and format characters end up here.
  return character == 0x7F ? WordCharClass::Punctuation : WordCharClass::Space;
}

// In "ab, c" the starts are 0, 2 and 4. Position 0 counts even before a blank, and others must lie
// below the length.
bool isWordStart(std::wstring_view text, int position) {
  if (position == 0) return true;
  const WordCharClass first = classAt(text, position);
  return isPartOfText(first) && first != classAt(text, position - 1);
}

// In "ab, c" these are 2, 3 and 5. The end is tested first, so position 0 of an empty text counts
// too.
bool isWordBoundary(std::wstring_view text, int position) {
  const int length = static_cast<int>(text.size());
  if (position == length) return true;
  if (position <= 0 || position > length) return false;
  const WordCharClass last = classAt(text, position - 1);
  return isPartOfText(last) && last != classAt(text, position);
}
