#include "host/kxdb/typed_numbers.h"

#include <algorithm>
#include <cmath>
#include <cwchar>

#include "host/kxdb/settings.h"
#include "kxbase/status.h"
#include "kxcore/units.h"
#include "strings/characters.h"
#include "strings/width.h"

namespace {

bool isBlank(wchar_t c) { return c == L' ' || c == L'\u00A0' || c == L'\u2009' || c == L'\u202F'; }
bool isApostrophe(wchar_t c) { return c == L'\'' || c == L'\u2019'; }

// As they stand before amounts or behind them.
constexpr std::wstring_view kCurrencies[] = {
    L"$",      L"\u20AC", L"\u00A3", L"\u00A5",  L"\uFFE5", L"\u20A9", L"\u20B9", L"\u20BD", L"\u5143",
    L"\u5186", L"\u5706", L"\u5713", L"EUR",     L"USD",    L"GBP",    L"CHF",    L"CNY",    L"RMB",
    L"JPY",    L"SEK",    L"NOK",    L"DKK",     L"ISK",    L"PLN",    L"CZK",    L"HUF",    L"RON",
    L"BGN",    L"TRY",    L"RUB",    L"UAH",     L"INR",    L"KRW",    L"TWD",    L"HKD",    L"SGD",
    L"THB",    L"AUD",    L"CAD",    L"NZD",     L"MXN",    L"BRL",    L"ZAR",    L"ILS",    L"AED",
    L"SAR",    L"Fr.",    L"kr",     L"z\u0142", L"K\u010D"};

bool takeCurrency(std::wstring_view& text) {
  for (const std::wstring_view currency : kCurrencies) {
    const bool isBefore = text.starts_with(currency);
    if (!isBefore && !text.ends_with(currency)) continue;
    text = text::trim(text.substr(isBefore ? currency.size() : 0, text.size() - currency.size()));
    return true;
  }
  return false;
}

// Such as 1,234,567.89; what has commas elsewhere stays as it is.
std::wstring withoutThousands(std::wstring_view number) {
  const std::size_t end = std::min(number.find(L'.'), number.size());
  const std::size_t first = number.find(L',');
  std::wstring digits(number);
  if (first > 3 || first == 0 || number[0] == L'0' || first >= end || (end - first) % 4 != 0) return digits;
  for (std::size_t i = first; i < end; ++i)
    if ((i - first) % 4 == 0 ? number[i] != L',' : !text::isDigit(number[i])) return digits;
  const auto point = digits.begin() + static_cast<std::ptrdiff_t>(end);
  digits.erase(std::remove(digits.begin(), point, L','), point);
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
  constexpr std::wstring_view kLines = L"-\u2013\u2014";
  typed = text::trim(typed);
  bool isInBrackets = takeBrackets(typed);
  std::wstring sign;
  const auto takeSign = [&] {
    if (!sign.empty() || (!typed.starts_with(L'+') && !typed.starts_with(L'-'))) return;
    sign = typed[0];
    typed.remove_prefix(1);
  };
  takeSign();
  const bool isMoney = takeCurrency(typed);
  if (isMoney) {
    takeSign();
    isInBrackets = isInBrackets || takeBrackets(typed);
  } else if (typed.ends_with(L'%')) {
    divisor = 100;
    typed = text::trim(typed.substr(0, typed.size() - 1));
  }
  if (isMoney && typed.empty() && sign == L"-") return L"0";
  if (isInBrackets) {
    if (!isMoney || !sign.empty()) return {};
    sign = L"-";
  }
  // Nothing but a line in place of the cents: 12.- and, with commas, 12,-
  if (typed.size() > 2 && typed[typed.size() - 2] == L'.' && kLines.find(typed.back()) != kLines.npos)
    typed.remove_suffix(2);
  std::wstring number(typed);
  std::replace_if(number.begin(), number.end(), isApostrophe, L',');
  return sign + withoutThousands(number);
}

}  // namespace

bool hasApostrophes(std::wstring_view text) { return std::any_of(text.begin(), text.end(), isApostrophe); }

std::size_t findNumberSign(std::wstring_view text, std::size_t from) {
  const auto isLetter = [](wchar_t c) { return text::isLetterOrDigit(c) && !text::isDigit(c); };
  std::size_t sign = text.find_first_of(L".,", from);
  while (sign != text.npos && sign > 0 && isLetter(text[sign - 1]))
    sign = text.find_first_of(L".,", sign + 1);
  return sign;
}

std::wstring withOtherSigns(std::wstring_view text) {
  std::wstring other(text);
  for (std::size_t i = findNumberSign(text); i != text.npos; i = findNumberSign(text, i + 1))
    other[i] = text[i] == L',' ? L'.' : L',';
  return other;
}

KxValue shownAsNumber(const KxString& text) {
  double divisor = 1;
  std::wstring written = text::inPlainWidth(text.view());
  std::replace_if(written.begin(), written.end(), isBlank, L' ');
  if (hasApostrophes(written)) std::replace(written.begin(), written.end(), L',', L'.');
  const std::wstring typed = plainNumber(written, divisor);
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

namespace {

// With commas before decimals, and with points or blanks between thousands.
KxValue withCommas(const KxString& text, bool hasPoints) {
  const bool hasComma = text.view().find(L',') != std::wstring_view::npos;
  if (!hasComma && !hasPoints && findNumberSign(text.view()) != std::wstring_view::npos) return text;
  std::wstring swapped = withOtherSigns(text.view());
  for (std::size_t i = 1; !hasPoints && i + 1 < swapped.size(); ++i)
    if (isBlank(swapped[i]) && text::isDigit(swapped[i - 1]) && text::isDigit(swapped[i + 1]))
      swapped[i] = L',';
  return shownAsNumber(swapped);
}

KxValue writtenWith(const text::NumberSigns& signs, const KxString& text) {
  if (hasApostrophes(text.view())) {
    const std::size_t sign = findNumberSign(text.view());
    const bool hasOther = sign != std::wstring_view::npos && text.view()[sign] != signs.decimal;
    return hasOther ? KxValue(text) : shownAsNumber(text);
  }
  if (!signs.hasDecimalCommas()) return shownAsNumber(text);
  const KxValue number = withCommas(text, signs.thousands == L'.');
  return number.get<KxString>() ? withCommas(text, false) : number;
}

std::optional<double> asDouble(const KxValue& number) {
  if (const int* whole = number.get<int>()) return *whole;
  return number.get<double>() ? std::optional(*number.get<double>()) : std::nullopt;
}

}  // namespace

KxValue shownAsNumber(const KxString& text, const text::NumberSigns& signs) {
  const KxValue number = writtenWith(signs, text);
  return number.get<KxString>() ? shownAsNumber(text) : number;
}

std::optional<double> numberIn(const KxString& text, const text::NumberSigns& signs) {
  return asDouble(shownAsNumber(text, signs));
}

std::optional<double> numberWith(const text::NumberSigns& signs, const KxString& text) {
  return asDouble(writtenWith(signs, text));
}

text::NumberSigns signsReading(const KxString& text, const text::NumberSigns& signs) {
  return numberWith(signs, text) ? signs : text::NumberSigns();
}

bool areUnitsFeet() {
  constexpr int kEngineering = 3, kArchitectural = 4;
  const int units = integerSetting(L"LUNITS");
  return units == kEngineering || units == kArchitectural;
}

std::optional<double> lengthInFeet(const KxString& text) {
  if (text.view().find_first_of(L"'\"") == std::wstring_view::npos || numberIn(text)) return std::nullopt;
  double length = 0;
  const bool isLength = areUnitsFeet() && kxdbDisToF(text, -1, &length) == RTNORM;
  return isLength ? std::optional(length) : std::nullopt;
}
