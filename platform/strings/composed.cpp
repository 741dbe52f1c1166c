/*
 * Brings texts into Unicode's composed form (NFC), so that a letter with separate marks equals the
 * single character for it. ComposedText works letter by letter and notes for each resulting
 * character where it began in the given text, which lets a caller translate places back. Texts
 * without marks skip this work.
 */
#include "strings/composed.h"

#include <unicode/normalizer2.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <numeric>

#include "strings/characters.h"

namespace text {

namespace {

// ICU owns the one instance, so nobody deletes it. Null when its data can't be loaded, which
// callers check before they use it.
const icu::Normalizer2* composition() {
  UErrorCode error = U_ZERO_ERROR;
  return icu::Normalizer2::getNFCInstance(error);
}

// Whether a text may read the same as another. Chinese characters stand for themselves.
bool hasMarks(std::wstring_view text) {
  // A text with nothing from here on is composed already, which spares plain texts the lookups.
  constexpr wchar_t kFirstMark = 0x300;
  return std::any_of(text.begin(), text.end(), [](wchar_t c) {
    return c < 0 || (c >= kFirstMark && !(composition() && composition()->isInert(c)));
  });
}

// A letter and the marks on it.
std::wstring composedLetter(std::wstring_view letter) {
  const auto isOther = [](wchar_t c) { return c < 0 || c > 0x10FFFF || U_IS_SURROGATE(c); };
  UErrorCode error = U_ZERO_ERROR;
  const auto plain = icu::UnicodeString::fromUTF32(reinterpret_cast<const UChar32*>(letter.data()),
                                                   static_cast<std::int32_t>(letter.size()));
  const icu::UnicodeString whole = composition()->normalize(plain, error);
  // The conversion puts U+FFFD for values that aren't characters, so a letter with one of them is
  // given back untouched rather than lose it.
  if (U_FAILURE(error) || std::any_of(letter.begin(), letter.end(), isOther)) return std::wstring(letter);
  std::wstring result;
  for (int at = 0; at < whole.length(); at = whole.moveIndex32(at, 1))
    result += static_cast<wchar_t>(whole.char32At(at));
  return result;
}

}  // namespace

ComposedText::ComposedText(std::wstring_view given) {
  const int length = static_cast<int>(given.size());
  if (!hasMarks(given) || !composition()) {
    text = given;
    origins.resize(given.size() + 1);
    // Nothing moved, so each place is its own origin, with one more for the end.
    std::iota(origins.begin(), origins.end(), 0);
    return;
  }
  origins.reserve(given.size() + 1);
  const auto at = [&](int place) { return given[static_cast<std::size_t>(place)]; };
  for (int begin = 0, end = 1; begin < length; begin = end++) {
    while (end < length && !composition()->hasBoundaryBefore(at(end))) ++end;
    const std::wstring letter =
        composedLetter(given.substr(static_cast<std::size_t>(begin), static_cast<std::size_t>(end - begin)));
    // Marks that are left have their places before the next letter.
    const int count = static_cast<int>(letter.size());
    // An "a" at 0 with marks U+0301 and U+0323 becomes two characters, with origins 0 and max(0, 3
    // - 2 + 1) = 2. The maximum matters when a letter grows: one at 5 that becomes three
    // characters gets 5 for all of them.
    for (int i = 0; i < count; ++i) origins.push_back(i == 0 ? begin : std::max(begin, end - count + i));
    text += letter;
  }
  // Gives the end of the text a place too, so origins has one entry more than text has characters.
  origins.push_back(length);
}

bool isPlain(std::wstring_view text) {
  return std::all_of(text.begin(), text.end(), [](wchar_t c) { return c >= 0 && c < 0x80; });
}

std::wstring composed(std::wstring_view text) {
  return hasMarks(text) ? ComposedText(text).text : std::wstring(text);
}

bool readSame(std::wstring_view a, std::wstring_view b) {
  return equalNoCase(a, b) || ((hasMarks(a) || hasMarks(b)) && equalNoCase(composed(a), composed(b)));
}

}  // namespace text
