#include "host/kxdb/typed_numbers.h"

#include <algorithm>
#include <cmath>
#include <cwchar>

#include "strings/characters.h"
#include "strings/width.h"

namespace {

bool takeEnd(std::wstring_view& text, std::wstring_view signs) {
  if (text.empty() || signs.find(text.back()) == signs.npos) return false;
  text = text::trim(text.substr(0, text.size() - 1));
  return true;
}

// Such as 1,234,567.89; what has commas elsewhere stays as it is.
std::wstring withoutThousands(std::wstring_view number) {
  const std::size_t end = std::min(number.find(L'.'), number.size());
  const std::size_t first = number.find(L',');
  std::wstring digits(number);
  if (first > 3 || first == 0 || number[0] == L'0' || first >= end || (end - first) % 4 != 0) return digits;
  for (std::size_t i = first; i < end; ++i)
    if ((number[i] == L',') != ((i - first) % 4 == 0)) return digits;
  std::erase(digits, L',');
  return digits;
}

// Accounts show negative amounts so.
bool takeBrackets(std::wstring_view& text) {
  if (text.size() < 2 || text.front() != L'(' || text.back() != L')') return false;
  text = text::trim(text.substr(1, text.size() - 2));
  return true;
}

// Without what people write around a number or into it. A percent sign makes it hundredths. Only amounts of
// money are negative in brackets, and nothing where a line stands; a mere (2) may number something.
std::wstring plainNumber(std::wstring_view typed, double& divisor) {
  constexpr std::wstring_view kCurrencies = L"$\u20AC\u00A3\u00A5\uFFE5\u20A9\u20B9\u20BD", kSigns = L"+-";
  typed = text::trim(typed);
  bool isInBrackets = takeBrackets(typed), isMoney = false;
  std::wstring sign;
  const auto takeSign = [&] {
    if (!sign.empty() || typed.empty() || kSigns.find(typed[0]) == kSigns.npos) return;
    sign = typed[0];
    typed.remove_prefix(1);
  };
  takeSign();
  if (!typed.empty() && kCurrencies.find(typed[0]) != kCurrencies.npos) {
    isMoney = true;
    typed = text::trim(typed.substr(1));
    takeSign();
    isInBrackets = isInBrackets || takeBrackets(typed);
  } else if (takeEnd(typed, L"%")) {
    divisor = 100;
  } else {
    isMoney = takeEnd(typed, kCurrencies);
  }
  if (isMoney && typed.empty() && sign == L"-") return L"0";
  if (isInBrackets) {
    if (!isMoney || !sign.empty()) return {};
    sign = L"-";
  }
  return sign + withoutThousands(typed);
}

}  // namespace

KxValue shownAsNumber(const KxString& text) {
  double divisor = 1;
  const std::wstring typed = plainNumber(text::inPlainWidth(text.view()), divisor);
  const bool isPlain = typed.find_first_not_of(L"0123456789.+-eE") == typed.npos &&
                       typed.find_first_of(L"0123456789") != typed.npos;
  wchar_t* end = nullptr;
  const double number = isPlain ? std::wcstod(typed.c_str(), &end) / divisor : 0;
  if (!isPlain || *end || !std::isfinite(number)) return text;
  constexpr double kLargestInteger = 1e9;
  const bool isWhole =
      divisor == 1 && typed.find_first_of(L".eE") == typed.npos && std::abs(number) < kLargestInteger;
  return isWhole ? KxValue(static_cast<int>(number)) : KxValue(number);
}

KxValue shownAsNumber(const KxString& text, const text::NumberSigns& signs) {
  if (!signs.hasDecimalCommas()) return shownAsNumber(text);
  std::wstring swapped(text.view());
  const bool hasComma = swapped.find(L',') != swapped.npos;
  for (std::size_t i = 0; i < swapped.size(); ++i) {
    wchar_t& c = swapped[i];
    const bool isBetweenDigits =
        i > 0 && i + 1 < swapped.size() && text::isDigit(swapped[i - 1]) && text::isDigit(swapped[i + 1]);
    if (c == L',')
      c = L'.';
    else if (c == L'.' ? hasComma || signs.thousands == L'.' : c == signs.thousands && isBetweenDigits)
      c = L',';
  }
  const KxValue number = shownAsNumber(swapped);
  return number.get<KxString>() ? shownAsNumber(text) : number;
}

std::optional<double> numberIn(const KxString& text, const text::NumberSigns& signs) {
  const KxValue number = shownAsNumber(text, signs);
  if (const int* whole = number.get<int>()) return *whole;
  return number.get<double>() ? std::optional(*number.get<double>()) : std::nullopt;
}
