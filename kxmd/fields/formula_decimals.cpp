#include "fields/formula_decimals.h"

#include <algorithm>

#include "strings/characters.h"
#include "win/locale.h"

namespace {

constexpr std::wstring_view kDigitsAndSigns = L"0123456789.,";
constexpr wchar_t kInDoubt = L'?';

bool hasDecimalCommas() {
  wchar_t sign[4] = L"";
  return GetLocaleInfoW(LOCALE_USER_DEFAULT, LOCALE_SDECIMAL, sign, 4) > 0 && sign[0] == L',';
}

// The length of a cell's name, a function's or a number that a text begins with; 0 without one.
std::size_t lengthOfWord(std::wstring_view text) {
  std::size_t length = 0;
  while (length < text.size() && text::isLetterOrDigit(text[length])) ++length;
  return length;
}

// As 1.000 does, but neither 0.500 nor 1.25.
bool mayHaveThousands(std::wstring_view number) {
  constexpr std::size_t kGroup = 3;
  std::size_t digits = 0;
  bool hasSign = false;
  for (const wchar_t c : number) {
    if (c != L'.') {
      ++digits;
      continue;
    }
    if (hasSign ? digits != kGroup : digits > kGroup) return false;
    hasSign = true;
    digits = 0;
  }
  return hasSign && digits == kGroup && number[0] != L'0';
}

// 1.234,5 is 1234.5; what has several commas isn't one number.
std::wstring numberToStore(std::wstring_view typed) {
  std::wstring stored(typed);
  const std::size_t comma = typed.find(L',');
  if (comma == typed.npos) return mayHaveThousands(typed) ? stored + kInDoubt : stored;
  if (typed.find_first_of(L".,", comma + 1) != typed.npos) return stored;
  stored[comma] = L'.';
  stored.erase(std::remove(stored.begin(), stored.begin() + static_cast<std::ptrdiff_t>(comma), L'.'),
               stored.begin() + static_cast<std::ptrdiff_t>(comma));
  return stored;
}

}  // namespace

KxString formulaToStore(const KxString& typed) {
  if (!hasDecimalCommas()) return typed;
  std::wstring stored;
  for (std::wstring_view rest = typed.view(); !rest.empty();) {
    std::size_t length = 1;
    if (text::isDigit(rest[0])) {
      length = std::min(rest.find_first_not_of(kDigitsAndSigns), rest.size());
      while (!text::isDigit(rest[length - 1])) --length;  // a sign at the end stands between two parts
      stored += numberToStore(rest.substr(0, length));
    } else if (const std::size_t word = lengthOfWord(rest); word > 0) {
      length = word;
      stored += rest.substr(0, length);
    } else {
      stored += rest[0] == L';' ? L',' : rest[0];
    }
    rest.remove_prefix(length);
  }
  return stored;
}

KxString formulaToShow(const KxString& stored) {
  std::wstring shown(stored.view());
  if (!hasDecimalCommas()) return stored;
  for (std::size_t i = 1; i + 1 < shown.size(); ++i)
    if (shown[i] == L'.' && text::isDigit(shown[i - 1]) && text::isDigit(shown[i + 1])) shown[i] = L',';
  return shown;
}
