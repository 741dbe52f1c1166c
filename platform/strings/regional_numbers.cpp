#include "platform/strings/regional_numbers.h"

#include <unicode/dcfmtsym.h>

#include <map>
#include <string_view>

#include "platform/strings/regional_dates.h"

namespace {

// A blank between thousands may be one that no keyboard has.
text::NumberSigns signsOf(const std::string& language) {
  const icu::Locale locale(language.c_str());
  // Amounts have points there as often as the blanks that are named here, and both can be read then.
  if (std::string_view(locale.getCountry()) == "AT") return {L',', L'.'};
  UErrorCode status = U_ZERO_ERROR;
  const icu::DecimalFormatSymbols symbols(locale, status);
  const auto has = [&](icu::DecimalFormatSymbols::ENumberFormatSymbol symbol, char16_t sign) {
    return symbols.getConstSymbol(symbol) == icu::UnicodeString(sign);
  };
  if (U_FAILURE(status) || !has(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol, u',')) return {};
  return {L',', has(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol, u'.') ? L'.' : L' '};
}

}  // namespace

const text::NumberSigns& text::numberSigns(const std::string& language) {
  thread_local std::map<std::string, NumberSigns> known;
  const auto found = known.find(language);
  return found != known.end() ? found->second : known.emplace(language, signsOf(language)).first->second;
}

const text::NumberSigns& text::ownNumberSigns() { return numberSigns(ownLanguage()); }
