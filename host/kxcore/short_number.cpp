/*
 * Writes a number with six significant digits, or more where a large value needs them for two
 * decimals.
 */
#include "host/kxcore/short_number.h"

#include <algorithm>
#include <cmath>

#include "strings/format.h"

std::wstring shortNumber(double value) {
  constexpr int kUsualDigits = 6, kDecimals = 2;
  constexpr double kRounding = 1e-10;
  const double size = std::abs(value);
  if (size < kRounding) return L"0";
  // 1234567.891 has 7 whole digits, so 9 are written: 1234567.89.
  const int whole = size >= 1 && std::isfinite(size) ? static_cast<int>(std::log10(size)) + 1 : 0;
  return text::format(L"%.*g", std::max(kUsualDigits, whole + kDecimals), value);
}
