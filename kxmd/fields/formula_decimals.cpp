#include "fields/formula_decimals.h"

#include <algorithm>
#include <optional>

#include "strings/characters.h"
#include "strings/width.h"
#include "win/locale.h"

namespace {

constexpr std::wstring_view kDigits = L"0123456789";
constexpr wchar_t kInDoubt = L'?';  // behind a number

wchar_t ownSign(DWORD type) {
  wchar_t sign[4] = L"";
  return GetLocaleInfoW(LOCALE_USER_DEFAULT, type, sign, 4) > 0 ? sign[0] : L'\0';
}

bool hasDecimalCommas() { return ownSign(LOCALE_SDECIMAL) == L','; }

std::size_t digitsAt(std::wstring_view text, std::size_t start) {
  return std::min(text.find_first_not_of(kDigits, start), text.size()) - std::min(start, text.size());
}

// The length of a cell's name, a function's or a number that a text begins with; 0 without one.
std::size_t lengthOfWord(std::wstring_view text) {
  std::size_t length = 0;
  while (length < text.size() && text::isLetterOrDigit(text[length])) ++length;
  return length;
}

// Digits with signs between them, as in 1.234,50 or ,5. With commas before decimals, blanks may stand between
// thousands.
std::size_t lengthOfNumber(std::wstring_view text) {
  std::size_t length = digitsAt(text, 0);
  while (length < text.size()) {
    const std::size_t behind = digitsAt(text, length + 1);
    const bool isSign = text[length] == L'.' || text[length] == L',';
    const bool isBetweenThousands = text[length] == L' ' && length > 0 && behind == 3 && hasDecimalCommas();
    if (behind == 0 || (!isSign && !isBetweenThousands)) break;
    length += 1 + behind;
  }
  return length;
}

// With a point and nothing between thousands; none when it isn't written with these signs.
std::optional<std::wstring> numberWith(wchar_t decimal, std::wstring_view thousands,
                                       std::wstring_view typed) {
  const std::size_t end = std::min(typed.find(decimal), typed.size());
  const bool isGrouped = digitsAt(typed, 0) < end;
  if (isGrouped && typed[0] == L'0') return std::nullopt;
  std::wstring plain;
  for (std::size_t i = 0; i < typed.size(); ++i) {
    const bool isBetweenThousands = isGrouped && i > 0 && i < end && (end - i) % 4 == 0;
    if (i == end)
      plain += L'.';
    else if (!isBetweenThousands && text::isDigit(typed[i]))
      plain += typed[i];
    else if (!isBetweenThousands || thousands.find(typed[i]) == thousands.npos)
      return std::nullopt;
  }
  return plain;
}

std::optional<std::wstring> ownNumber(std::wstring_view typed) {
  if (!hasDecimalCommas()) return numberWith(L'.', L",", typed);
  const bool mayHavePoints = ownSign(LOCALE_STHOUSAND) == L'.' || typed.find(L',') != typed.npos;
  return numberWith(L',', mayHavePoints ? L". " : L" ", typed);
}

std::wstring numberToStore(const std::wstring& typed) {
  const auto own = ownNumber(typed), stored = numberWith(L'.', L"", typed);
  if (stored) return own && own != stored ? typed + kInDoubt : typed;
  return own ? *own : numberWith(L'.', L",", typed).value_or(typed);
}

}  // namespace

KxString formulaToStore(const KxString& typed) {
  const std::wstring formula = text::inPlainWidth(typed.view());
  std::wstring stored;
  for (std::wstring_view rest = formula; !rest.empty();) {
    const std::size_t word = text::isDigit(rest[0]) ? 0 : lengthOfWord(rest);
    const std::size_t number = word > 0 ? 0 : lengthOfNumber(rest);
    const std::wstring part(rest.substr(0, std::max<std::size_t>(word + number, 1)));
    rest.remove_prefix(part.size());
    if (number > 0)
      stored += numberToStore(part);
    else
      stored += part == L";" && hasDecimalCommas() ? L"," : part;
  }
  return stored;
}

KxString formulaToShow(const KxString& stored) {
  std::wstring shown(stored.view());
  if (!hasDecimalCommas()) return stored;
  for (std::size_t i = 0; i + 1 < shown.size(); ++i) {
    const std::size_t behind = i + 1 + digitsAt(shown, i + 1);
    const bool isInDoubt = behind < shown.size() && shown[behind] == kInDoubt;
    if (shown[i] == L'.' && text::isDigit(shown[i + 1]) && !isInDoubt) shown[i] = L',';
  }
  return shown;
}
