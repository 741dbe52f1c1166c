#include "host/kxdb/typed_numbers.h"

#include <cmath>
#include <cwchar>

#include "strings/characters.h"

namespace {

// However it is written; the text itself when it is none.
KxValue readAsNumber(const KxString& text) {
  const std::wstring typed(text::trim(text.view()));
  const bool isPlain = typed.find_first_not_of(L"0123456789.+-eE") == typed.npos &&
                       typed.find_first_of(L"0123456789") != typed.npos;
  wchar_t* end = nullptr;
  const double number = isPlain ? std::wcstod(typed.c_str(), &end) : 0;
  if (!isPlain || *end || !std::isfinite(number)) return text;
  constexpr double kLargestInteger = 1e9;
  const bool isWhole = typed.find_first_of(L".eE") == typed.npos && std::abs(number) < kLargestInteger;
  return isWhole ? KxValue(static_cast<int>(number)) : KxValue(number);
}

}  // namespace

KxValue asTyped(const KxString& text) {
  const KxValue number = readAsNumber(text);
  return number.format(number.get<double>() ? kPlainNumber : L"") == text ? number : KxValue(text);
}

KxValue typedNumber(const KxString& text) {
  return asTyped(text).get<KxString>() ? readAsNumber(text) : KxValue(text);
}
