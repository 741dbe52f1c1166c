/*
 * Classifies, maps, compares and trims wide characters with ICU's tables, and converts texts to
 * UTF-8 and back. The case functions take one character to one character, so a mapped text keeps
 * its length and positions. Comparisons rest on the same folding as folded texts do.
 */
#include "strings/characters.h"

#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>

namespace text {

namespace {

std::wstring mapEach(std::wstring_view text, wchar_t (*map)(wchar_t)) {
  std::wstring result(text);
  std::transform(result.begin(), result.end(), result.begin(), map);
  return result;
}

wchar_t fold(wchar_t c) { return static_cast<wchar_t>(u_foldCase(c, U_FOLD_CASE_DEFAULT)); }

}  // namespace

bool isDigit(wchar_t c) { return c >= L'0' && c <= L'9'; }
bool isLetterOrDigit(wchar_t c) { return u_isalnum(c); }
bool isBlank(wchar_t c) { return u_isUWhiteSpace(c); }
bool isUpper(wchar_t c) { return u_isupper(c); }
wchar_t toUpper(wchar_t c) { return static_cast<wchar_t>(u_toupper(c)); }
wchar_t toLower(wchar_t c) { return static_cast<wchar_t>(u_tolower(c)); }

std::wstring upper(std::wstring_view text) { return mapEach(text, toUpper); }
std::wstring lower(std::wstring_view text) { return mapEach(text, toLower); }
std::wstring folded(std::wstring_view text) { return mapEach(text, fold); }

// Folds just the characters that differ. When one text begins the other, the shorter comes first:
// "ab" against "ABC" gives -1.
int compareNoCase(std::wstring_view a, std::wstring_view b) {
  const std::size_t common = std::min(a.size(), b.size());
  for (std::size_t i = 0; i < common; ++i) {
    if (a[i] == b[i]) continue;
    const wchar_t left = fold(a[i]), right = fold(b[i]);
    if (left != right) return left < right ? -1 : 1;
  }
  return a.size() == b.size() ? 0 : a.size() < b.size() ? -1 : 1;
}

bool equalNoCase(std::wstring_view a, std::wstring_view b) { return compareNoCase(a, b) == 0; }

std::wstring_view trim(std::wstring_view text, std::wstring_view characters) {
  const std::size_t first = text.find_first_not_of(characters);
  // Without this, a text of nothing but these characters would make substr throw for a start of
  // npos.
  if (first == std::wstring_view::npos) return {};
  return text.substr(first, text.find_last_not_of(characters) - first + 1);
}

std::string toUtf8(std::wstring_view text) {
  std::string bytes;
  for (const wchar_t wide : text) {
    // The macro that appends checks nothing, so surrogates and values outside Unicode have to
    // become U+FFFD before it.
    const UChar32 c = U_IS_UNICODE_CHAR(wide) || (wide >= 0 && wide <= 0x10FFFF && !U_IS_SURROGATE(wide))
                          ? static_cast<UChar32>(wide)
                          : 0xFFFD;
    char unit[U8_MAX_LENGTH];
    int length = 0;
    U8_APPEND_UNSAFE(unit, length, c);
    bytes.append(unit, length);
  }
  return bytes;
}

std::wstring fromUtf8(std::string_view bytes) {
  std::wstring text;
  const auto* units = reinterpret_cast<const std::uint8_t*>(bytes.data());
  const auto length = static_cast<std::int32_t>(bytes.size());
  for (std::int32_t i = 0; i < length;) {
    UChar32 c;
    // Moves i past what it read, which is why the loop has no step of its own. Ill-formed bytes
    // give U+FFFD.
    U8_NEXT_OR_FFFD(units, i, length, c);
    text.push_back(static_cast<wchar_t>(c));
  }
  return text;
}

}  // namespace text
