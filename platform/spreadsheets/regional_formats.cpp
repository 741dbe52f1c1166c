/*
 * Translates the user's regional date pattern into a number format code, one run of equal
 * characters at a time. Literal characters are copied, and those that are quoted or not ASCII get
 * a backslash each.
 */
#include "platform/spreadsheets/regional_formats.h"

#include <algorithm>

#include "strings/characters.h"

namespace {

bool isPart(wchar_t c) { return (c >= L'a' && c <= L'z') || (c >= L'A' && c <= L'Z'); }

}  // namespace

std::wstring regionalFormat(text::DateForm form) {
  const std::wstring& pattern = text::datePattern(form, text::ownLanguage());
  std::wstring code;
  bool isQuoted = false;
  for (std::size_t i = 0; i < pattern.size();) {
    const std::size_t end = std::min(pattern.find_first_not_of(pattern[i], i), pattern.size());
    const wchar_t c = pattern[i];
    if (c == L'\'')
      isQuoted = !isQuoted;
    else if (isQuoted || !isPart(c))
      for (std::size_t k = i; k < end; ++k) (code += isQuoted || c > 0x7F ? L"\\" : L"") += c;
    else if (c == L'E')
      code += end - i > 3 ? L"dddd" : L"ddd";
    else if (c == L'a')
      code += L"AM/PM";
    else
      code.append(end - i, text::toLower(c == L'L' ? L'M' : c));
    i = end;
  }
  return code;
}
