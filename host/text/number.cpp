/*
 * Reads a number strictly: a single character too many, as in 2x, gives none.
 */
#include "host/text/number.h"

#include <charconv>
#include <cmath>
#include <string>

std::optional<double> numberIn(std::wstring_view text) {
  std::string plain;
  for (const wchar_t c : text) {
    if (c > 0x7F) return std::nullopt;
    plain += static_cast<char>(c);
  }
  // std::from_chars takes a minus sign but no plus.
  if (plain.starts_with('+')) plain.erase(0, 1);
  double value = 0;
  const auto [end, error] = std::from_chars(plain.data(), plain.data() + plain.size(), value);
  const bool isWhole = error == std::errc() && end == plain.data() + plain.size();
  // The limit also keeps out infinity and NaN, which std::from_chars can read.
  return isWhole && std::abs(value) <= kLargestNumber ? std::optional(value) : std::nullopt;
}
