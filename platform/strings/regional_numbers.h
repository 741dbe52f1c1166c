#pragma once

#include <string>

namespace text {

struct NumberSigns {
  wchar_t decimal = L'.', thousands = L',';

  bool hasDecimalCommas() const { return decimal == L','; }
};

// 1.234,50 where a language such as "de-DE" is spoken, and 1,234.50 wherever no comma is for decimals.
const NumberSigns& numberSigns(const std::string& language);

// As the user of this session writes numbers.
const NumberSigns& ownNumberSigns();

// As most people write numbers that have this sign before their decimals.
inline NumberSigns signsWithDecimal(wchar_t decimal) {
  return decimal == L',' ? NumberSigns{L',', L'.'} : NumberSigns();
}

}  // namespace text
