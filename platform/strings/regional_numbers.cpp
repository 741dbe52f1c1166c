#include "platform/strings/regional_numbers.h"

#include <unicode/dcfmtsym.h>

bool text::hasDecimalCommas(const std::string& language) {
  UErrorCode status = U_ZERO_ERROR;
  const icu::DecimalFormatSymbols symbols(icu::Locale(language.c_str()), status);
  return U_SUCCESS(status) && symbols.getConstSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol) ==
                                  icu::UnicodeString(u',');
}
