/*
 * Writes bytes as lowercase hexadecimal digits and reads digits of either case back.
 */
#include "strings/hex.h"

#include <charconv>

std::string text::toHex(std::string_view bytes) {
  constexpr char kDigits[] = "0123456789abcdef";
  std::string digits;
  digits.reserve(2 * bytes.size());
  for (const char byte : bytes) {
    digits += kDigits[static_cast<unsigned char>(byte) >> 4];
    digits += kDigits[byte & 15];
  }
  return digits;
}

std::optional<std::string> text::fromHex(std::string_view digits) {
  std::string bytes;
  for (; digits.size() > 1; digits.remove_prefix(2)) {
    std::uint8_t byte = 0;
    // Both digits must be used up, so "1g" fails although its first one is valid.
    if (std::from_chars(digits.data(), digits.data() + 2, byte, 16).ptr != digits.data() + 2) return {};
    bytes += static_cast<char>(byte);
  }
  // A digit left over means an odd count, which gives none.
  return digits.empty() ? std::optional(bytes) : std::nullopt;
}
